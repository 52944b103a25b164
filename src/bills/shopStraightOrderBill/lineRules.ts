import { assistAmountRow, needAmounts } from '@/bill-common/j4/figures/assistAmount'
import { grossMoneyRow } from '@/bill-common/j4/figures/grossMoneyRow'
import { weightRowsWith } from '@/bill-common/j4/lines/lineRows'
import { findAllUnits } from '@/bill-common/j4/lookups'
import { isWeighed, weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { usualAmount, unlessZero, type CellDefinition } from '@/bill-common/line-list/cell'
import { chooseUnit, editLineCopy, isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import { roundMoney } from '@/bill-common/round'
import { show, showIf, type Row } from '@/ui/rows/rows'
import { chooseTax, taxText } from '@/bill-common/taxes'
import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { cost, money } from './lineMoney'
import { can, houseOf, isOn, type Bill, type Line } from './record'

export const amount = 'busUnitAmount'

const zeroRefused = '数量不能为0!'

const hasNoAmount = (line: Line) => readNumber(line.busUnitAmount) === 0

/** Stores may set costs and rates; distribution centres only with a parameter. */
const setsCosts = () => isOn('ShopStraightInCustomPriceAndMoney') || store.loginer.loginerOrganType === '0'

const figure = showIf(can)

const editorRows = (): Row<Line>[] => [
  show('品项类型', ({ goodsDTO }) => goodsDTO?.styleName),
  show('规格', ({ goodsDTO }) => goodsDTO?.spec),
  figure('非税单价', 'editPrice', ({ price }) => price),
  show('非税金额', (line) => line.money),
  {
    ...figure<Line>('税率', 'seeTax', ({ taxes }) => taxText(taxes)),
    async tap(line) {
      if (setsCosts()) money.changeRate(line, await chooseTax(line.taxes))
    },
  },
  {
    kind: 'number',
    label: '含税单价',
    field: 'taxPrice',
    shown: () => can('editPrice'),
    disabled: hasNoAmount,
    change: (line) => money.edit(line, 'taxPrice'),
  },
  figure('税额', 'seeTaxMoney', ({ taxMoney }) => taxMoney),
  {
    kind: 'number',
    label: '含税成本单价',
    field: 'costTaxPrice',
    shown: () => can('seeCostPriceWithTax'),
    disabled: (line) => !setsCosts() || hasNoAmount(line),
    change: (line) => cost.edit(line, 'taxPrice'),
  },
  figure('含税成本金额', 'seeCostMoneyWithTax', ({ costMoneyWithTax }) => costMoneyWithTax),
  figure('非税成本单价', 'seeCostPrice', ({ costPrice }) => costPrice),
  figure('非税成本金额', 'seeNoTaxCostMoney', ({ noTaxCostMoney }) => noTaxCostMoney),
  {
    ...figure<Line>('成本税率', 'seeCostTaxes', ({ costTaxes }) => taxText(costTaxes)),
    tap: setsCosts() ? async (line) => cost.changeRate(line, await chooseTax(line.costTaxes)) : undefined,
  },
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  ...weightRowsWith(roundMoney),
]

/** Without an amount, prices and units have nothing to apply to. */
const withAmount = (action: (line: Line) => Promise<void>) => unlessZero(amount, action, zeroRefused)

/** The cell of a line, in the order and in its search. */
export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  locks: weighedLocks,
  rows: [
    grossMoneyRow<Line>(money, 'moneyWithTax', {
      shown: () => can('seeWithTaxMoney'),
      locked: () => !can('editMoneyWithTax'),
    }),
    {
      ...usualAmount,
      field: amount,
      locked: isWeighed,
      change: money.changeAmount,
      changeUnit: withAmount(async (line) => money.changeUnit(line, await chooseUnit(line, findAllUnits))),
    },
    assistAmountRow<Line>({ locked: isWeighed, change: money.changeAssist }),
  ],
  leave: needAmounts(amount, zeroRefused),
  edit: withAmount((line) =>
    editLineCopy(line, editorRows(), { disabled: !bill.isEditable(), isBare: true }),
  ),
})

export const searchBill = (bill: Bill): Promise<Line[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    houseLabel: '出库仓库：',
    canDelete: true,
    disabled: isSearchClosed(bill),
  })

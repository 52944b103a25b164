import { assistAmountRow, refuseLackingAssist } from '@/bill-common/j4/figures/assistAmount'
import { scalePictureRows, weightRowsWith } from '@/bill-common/j4/lines/lineRows'
import { outAmountRow } from '@/bill-common/j4/lines/outAmountRow'
import { isWeighed, weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import type { CellDefinition, CellText } from '@/bill-common/line-list/cell'
import { editLineCopy } from '@/bill-common/line-list/linePopups'
import { show, showIf, timeText, type Row } from '@/ui/rows/rows'
import { roundMoney } from '@/bill-common/round'
import { taxText } from '@/bill-common/taxes'
import { store } from '@/core/state/store'
import { money } from './lineMoney'
import { allows, can, isOn, type Bill, type Line } from './record'

export const amount = 'busUnitOutAmount'

const figure = showIf(can)

const editorRows: Row<Line>[] = [
  show('品项类型', ({ goodsDTO }) => goodsDTO?.styleName),
  show('规格', ({ goodsDTO }) => goodsDTO?.spec),
  show('订货数量', ({ outOrderAmount }) => outOrderAmount),
  {
    ...show<Line>('订货辅助数量', ({ assistUnitOrderAmount }) => assistUnitOrderAmount),
    shown: () => store.systemParams.sysOpenAssistUnitAmount === true,
  },
  figure('非税金额', 'seeNoTaxMoney', ({ sendMoney }) => sendMoney),
  figure('税率', 'seeTax', ({ sendTaxes }) => taxText(sendTaxes)),
  figure('税额', 'seeTaxMoney', ({ sendTaxMoney }) => sendTaxMoney),
  figure('成本单价', 'costPrice', ({ costPrice }) => costPrice),
  figure('成本金额', 'costMoney', ({ outMoney }) => outMoney),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  {
    kind: 'switch',
    label: '赠送',
    field: 'giftFlag',
    disabled: () => !can('editGive'),
    change: money.changeGift,
  },
  show('批次号', ({ batchCode }) => batchCode),
  show('生产日期', ({ productDate }) => timeText(productDate)),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  ...weightRowsWith(roundMoney),
  ...scalePictureRows,
]

export const moneyRow: CellText<Line> = {
  label: '含税金额：￥',
  text: ({ sendMoneyWithTax }) => sendMoneyWithTax,
  shown: () => can('seeWithTaxMoney'),
}

export const assistRow = assistAmountRow<Line>({ locked: isWeighed, change: money.changeAssist })

/** The cell of a line, in the bill and in its search. */
export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  locks: weighedLocks,
  rows: [
    moneyRow,
    outAmountRow(money, {
      fixedUnit: () => isOn('sysModifyDistrOutUnit4Send') && !allows(bill.header, 'limitedUnits'),
    }),
    assistRow,
  ],
  leave: (line) => refuseLackingAssist(line, amount),
  edit: (line) => editLineCopy(line, editorRows, { disabled: !bill.isEditable(), isBare: true }),
})

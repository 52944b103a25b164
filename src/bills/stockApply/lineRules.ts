import { readNumber } from '@/core/pure/numbers'
import { inEdition } from '@/bill-common/editions'
import { assistAmountRow, refuseLackingAssist } from '@/bill-common/j4/figures/assistAmount'
import { ownMealRows } from '@/bill-common/j4/lines/lineRows'
import { findUnits } from '@/bill-common/j4/lookups'
import { specRow, type AmountRow, type CellDefinition } from '@/bill-common/line-list/cell'
import { chooseUnit, editLineCopy, isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import { rightsOf } from '@/bill-common/rightsOf'
import { show, type Row } from '@/ui/rows/rows'
import { chooseTax, taxText } from '@/bill-common/taxes'
import { store } from '@/core/state/store'
import { changeAmount, changeAssist, changeRate, changeUnit, takeFigure } from './figures'
import { can, houseOf, lineState, type Bill, type Line } from './record'

/** The right to see specifications is that of store orders. */
export const seesSpec = () => rightsOf('shopOrderBill').can('goodsSize')

/** A price or money without tax, which can be typed in one edition only. */
const figureRow = (
  label: string,
  field: 'showPrice' | 'showInMoney',
  source: 'consultPrice' | 'consultMoney',
  figure: 'price' | 'money',
): AmountRow<Line> => ({
  label,
  field,
  shown: (line) => line[source] != null,
  locked: ({ busUnitAmount, giftFlag }) =>
    !inEdition('ED_GINKGO') ||
    !can('mdfConsultMoney') ||
    readNumber(busUnitAmount) === 0 ||
    (figure === 'money' && Boolean(giftFlag)),
  change: (line) => takeFigure(line, figure, line[field]),
})

function editorRows(bill: Bill): Row<Line>[] {
  const mayEdit = can('mdfConsultMoney')
  const rate = show<Line>('参考税率', ({ consultTax }) => taxText(consultTax))
  return [
    { ...show('品项规格', ({ goodsDTO }) => goodsDTO?.spec), shown: seesSpec },
    show('分派状态', lineState),
    {
      ...show('原申购数量', ({ originalAmount }) => originalAmount),
      shown: () => can('reduce') && Boolean(bill.header.reduce?.length),
    },
    show('分派数量', ({ assignAmount }) => assignAmount),
    {
      ...show('分派辅助数量', ({ assignAssistAmount }) => assignAssistAmount),
      shown: ({ assistUnit }) => Boolean(store.systemParams.sysOpenAssistUnitAmount && assistUnit),
    },
    { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
    {
      ...rate,
      shown: ({ consultTax }) => consultTax != null,
      tap: mayEdit ? async (line) => changeRate(line, await chooseTax(line.consultTax)) : undefined,
    },
    {
      ...show('参考税额', ({ consultTaxMoney }) => consultTaxMoney),
      shown: ({ consultTaxMoney }) => consultTaxMoney != null,
    },
    {
      kind: 'number',
      label: '参考含税单价',
      field: 'showTaxPrice',
      shown: ({ consultTaxPrice }) => consultTaxPrice != null,
      disabled: () => !mayEdit,
      change: (line) => takeFigure(line, 'taxPrice', line.showTaxPrice),
    },
    {
      kind: 'number',
      label: '参考含税金额',
      field: 'showInMoneyWithTax',
      shown: ({ consultMoneyWithTax }) => consultMoneyWithTax != null,
      disabled: ({ giftFlag }) => !mayEdit || Boolean(giftFlag),
      change: (line) => takeFigure(line, 'moneyWithTax', line.showInMoneyWithTax),
    },
    ...ownMealRows,
  ]
}

/** The cell of a line, in the bill and in its popups. An amount of 0 is allowed. */
export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  rows: [
    specRow(),
    figureRow('参考非税单价：', 'showPrice', 'consultPrice', 'price'),
    figureRow('参考非税金额：', 'showInMoney', 'consultMoney', 'money'),
    {
      label: '',
      field: 'busUnitAmount',
      unit: ({ unitDTO }) => unitDTO?.name,
      aside: ({ houseDTO }) => houseDTO?.name,
      change: changeAmount,
      changeUnit: async (line) =>
        changeUnit(line, await chooseUnit(line, () => findUnits(line, bill.header.shopDTO?.id))),
    },
    assistAmountRow<Line>({ change: changeAssist }),
  ],
  leave: (line) => refuseLackingAssist(line, 'busUnitAmount'),
  edit: (line) => editLineCopy(line, editorRows(bill), { disabled: !bill.isEditable('editor') }),
})

export const searchBill = (bill: Bill): Promise<Line[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    canDelete: true,
    disabled: isSearchClosed(bill),
  })

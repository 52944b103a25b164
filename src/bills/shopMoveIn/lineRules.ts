import { assistAmountRow } from '@/bill-common/j4/figures/assistAmount'
import { j4LineMoney } from '@/bill-common/j4/figures/j4LineMoney'
import { usualAmount, type CellDefinition } from '@/bill-common/line-list/cell'
import { editLineCopy, searchLines } from '@/bill-common/line-list/linePopups'
import { lackOf } from '@/bill-common/round'
import { show, type Row } from '@/ui/rows/rows'
import { taxText } from '@/bill-common/taxes'
import type { Bill, Line } from './record'

/** Calculates prices from money when a line is read. Users can change only the memo. */
export const { read: prepareLine, figures } = j4LineMoney<Line>(
  {
    amount: 'busUnitInAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'taxes',
    money: 'inMoney',
    moneyWithTax: 'inMoneyWithTax',
    taxMoney: 'taxInMoney',
  },
  { pricesGifts: true },
)

const editorRows: Row<Line>[] = [
  show('申请数量', ({ busUnitApplyAmount }) => busUnitApplyAmount),
  show('调拨数量', ({ busUnitInAmount }) => busUnitInAmount),
  show(
    '差异数量',
    ({ busUnitApplyAmount, busUnitInAmount }) => lackOf(busUnitApplyAmount, busUnitInAmount) ?? 0,
  ),
  show('调拨单价', ({ price }) => price),
  show('调拨非税金额', ({ inMoney }) => inMoney),
  show('税率', ({ taxes }) => taxText(taxes)),
  show('税额', ({ taxInMoney }) => taxInMoney),
  show('调拨含税单价', ({ taxPrice }) => taxPrice),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
]

const always = () => true

export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  rows: [
    { label: '编号：', text: ({ goodsDTO }) => goodsDTO?.code },
    { label: '含税金额：￥', text: ({ inMoneyWithTax }) => inMoneyWithTax },
    {
      ...usualAmount,
      field: 'busUnitInAmount',
      locked: always,
    },
    assistAmountRow<Line>({ locked: always }),
  ],
  edit: (line) => editLineCopy(line, editorRows, { disabled: !bill.isEditable() }),
})

export const searchBill = (bill: Bill): Promise<Line[]> =>
  searchLines(bill.lines, { cell: lineCell(bill), disabled: !bill.isEditable(), ticked: false })

import { scalePictureRows, weightRows } from '@/bill-common/j4/lines/lineRows'
import { refuseLackingAssist } from '@/bill-common/j4/figures/assistAmount'
import { houseOf } from '@/bill-common/j4/receipts/receipt'
import { lineMemoRow, receiptCellRows, receiptEditorRows } from '@/bill-common/j4/receipts/receiptRows'
import { isWeighed } from '@/bill-common/j4/lines/weighedLocks'
import type { CellDefinition } from '@/bill-common/line-list/cell'
import type { LineLocks } from '@/bill-common/line-list/lineLocks'
import { editLineCopy, searchLines } from '@/bill-common/line-list/linePopups'
import { show, showIf, type Row } from '@/ui/rows/rows'
import { scanBarCodes } from '@/bill-common/scan/barCodes'
import { changeRate, money } from './lineMoney'
import { can, type Bill, type Line } from './record'

const locks: LineLocks<Line> = {
  amount: (line) => isWeighed(line) || !can('modifyAmount'),
}

const figure = showIf(can)

const editorRows: Row<Line>[] = [
  ...receiptEditorRows<Line>({
    can,
    rights: { price: 'seePrice', taxPrice: 'seePrice', rate: 'seeTax', editPrice: 'editPrice' },
    money,
    changeRate,
  }),
  lineMemoRow,
  ...weightRows,
  show('EDI发货数量', ({ ediDeliveryAmount }) => ediDeliveryAmount),
  figure('EDI单价', 'seePrice', ({ ediDeliveryPrice }) => ediDeliveryPrice),
  figure('EDI含税金额', 'seeWithTaxMoney', ({ ediDeliveryMoneyWithTaxes }) => ediDeliveryMoneyWithTaxes),
  figure('EDI税率', 'seeTax', ({ ediDeliveryTaxes }) => `${ediDeliveryTaxes ?? ''}%`),
  ...scalePictureRows,
]

const { gross, amount, assist } = receiptCellRows<Line>({ can, money, locks })

export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  locks,
  rows: [{ label: '编号：', text: ({ goodsDTO }) => goodsDTO?.code }, gross, amount, assist],
  leave: (line) => refuseLackingAssist(line, 'busUnitInAmount'),
  edit: (line) => editLineCopy(line, editorRows, { disabled: !bill.isEditable('editor') }),
})

export const searchBill = (bill: Bill): Promise<Line[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    disabled: !bill.isEditable('editor'),
    ticked: false,
    codes: { way: 'always', take: scanBarCodes({ houseOf, locks, setAmount: money.setAmount }) },
  })

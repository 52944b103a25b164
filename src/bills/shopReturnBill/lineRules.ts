import { reasonRow } from '@/bill-common/j4/lines/lineRows'
import { findUnits } from '@/bill-common/j4/lookups'
import { lineMemoRow } from '@/bill-common/j4/receipts/receiptRows'
import { returnCell } from '@/bill-common/j4/returns/returnCell'
import { houseOf, type ReturnLine } from '@/bill-common/j4/returns/returnLine'
import type { LineLocks } from '@/bill-common/line-list/lineLocks'
import { isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import { deletion } from '@/bill-common/line-list/search'
import { photoRow } from '@/bill-common/photos/linePhotos'
import { show, showIf, type Row } from '@/ui/rows/rows'
import { taxText } from '@/bill-common/taxes'
import { money } from './family'
import { isForeign, sees, type Bill, type Right } from './record'

function editorRows(bill: Bill): Row<ReturnLine>[] {
  const figure = showIf((right: Right) => sees(bill.header, right))
  return [
    figure('非税单价', 'seePrice', ({ price }) => price),
    figure('非税金额', 'seeNoTaxMoney', ({ outMoney }) => outMoney),
    figure('税率', 'seeTax', ({ tax }) => taxText(tax)),
    figure('税额', 'seeTaxMoney', ({ taxOutMoney }) => taxOutMoney),
    figure('含税单价', 'seePrice', ({ taxPrice }) => taxPrice),
    show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
    { kind: 'switch', label: '赠送', field: 'giftFlag', disabled: () => true },
    reasonRow('退货原因', '请选择退货原因'),
    lineMemoRow,
    show('图片', () => ''),
    photoRow(),
  ]
}

/** Whether another system has made the line. Goods that the user has just added to its return are his own. */
const isForeignLine = ({ header }: Bill, { id }: ReturnLine) => Boolean(id) && isForeign(header)

/** The amounts are fixed on returns made from another bill or by another system. */
export const lineLocks = (bill: Bill): LineLocks<ReturnLine> => ({
  amount: (line) => bill.header.stockType === 1 || isForeignLine(bill, line),
  removal: (line) => isForeignLine(bill, line) && '禾采通2.0生成的单据不允许删除品项!',
})

/** The cell of a line, in the bill and in its popups. */
export const lineCell = (bill: Bill) =>
  returnCell<ReturnLine>({
    money,
    editorRows: editorRows(bill),
    isClosed: () => !bill.isEditable('editor'),
    isBare: true,
    locks: lineLocks(bill),
    seesMoney: () => sees(bill.header, 'seeWithTaxMoney'),
    changesUnit: (line) => !bill.header.stockType && !bill.header.fatherId && !isForeignLine(bill, line),
    findUnits: (line) => findUnits(line, bill.header.shopDTO?.id),
    keepsAssist: () => bill.header.stockType === 1,
    zeroMessage: '数量不能为0!',
  })

export const searchBill = (bill: Bill): Promise<ReturnLine[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    canDelete: true,
    ticked: isForeign(bill.header) ? [] : [deletion],
    disabled: isSearchClosed(bill),
  })

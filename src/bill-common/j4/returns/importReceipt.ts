import { store } from '@/core/state/store'
import { $qyHttp, shopUrl } from '@/server'
import { showConfirm } from '@/ui/messages'
import { importLines, type ImportRange, type LineImport, type SourceBill } from '../../bill-import/importBill'
import type { House } from '../../lines'
import type { BillEditor } from '../../useBillEditor'
import type { ReceiptLine } from '../receipts/receipt'
import type { ReturnHeader, ReturnLine } from './returnLine'

/** A received line that the server offers for return. */
export interface ReturnedLine extends Omit<ReceiptLine, 'images' | 'additional'> {
  billId?: string
  outOrderAmount?: number
  additional?: ReturnLine['additional']
}

interface Receipt extends SourceBill {
  details?: ReturnedLine[] | null
}

/** Turns a received line into a line of a return. The whole amount goes back until the user reduces it. */
export function returnOf({
  id,
  busUnitInAmount,
  inHouseDTO,
  inMoney,
  inMoneyWithTax,
  taxInMoney,
  outOrderAmount: _ordered,
  ...line
}: ReturnedLine): ReturnLine {
  return {
    ...line,
    changeType: 'add',
    preDetailId: id,
    busUnitOutAmount: busUnitInAmount,
    outHouseDTO: inHouseDTO,
    outMoney: inMoney,
    outMoneyWithTax: Number(inMoneyWithTax),
    taxOutMoney: taxInMoney,
  }
}

/** The moneys and the amount of received goods. */
export const receivedFigures = [
  'price',
  'inMoney',
  'taxInMoney',
  'inMoneyWithTax',
  'busUnitInAmount',
] as const

export function withOwnFurther(line: ReturnedLine): ReturnedLine {
  if (!line.additional) return line
  const { id: _ofReceipt, ...additional } = line.additional
  return { ...line, additional }
}

interface ReceiptImport<Header> extends Pick<LineImport<ReturnedLine>, 'cell' | 'rounded' | 'take'> {
  /** The path segment of the returns. */
  resource: string
  /** Returns the request fields that select the receipts. */
  of: (header: Header) => object
  /** The date range at first; by default that of the lists. */
  range?: () => ImportRange
  /** Drops the id from a line's `additional`: that record belongs to the receipt, and the return gets its own. */
  copiesFurther?: boolean
}

const receivedIn = ({ inHouseDTO }: ReturnedLine): House | null | undefined => inHouseDTO

const findReceipts =
  <Header extends ReturnHeader>({ resource, of }: ReceiptImport<Header>, header: Header) =>
  ({ begin, end }: ImportRange, paging: object): Promise<Receipt[]> =>
    $qyHttp
      .requestPost<{ storeBills?: Receipt[] }>({
        url: shopUrl(`/${resource}/users/${store.loginer.loginerId}`),
        query: { m: 'importBill' },
        data: {
          ...{ ...paging, paged: true, businessDateStart: begin, businessDateEnd: end },
          ...{ billId: header.id, billState: 1 },
          ...of(header),
        },
        reads: true,
      })
      .then(({ storeBills = [] }) => storeBills)

/** Lets the user choose a receipt and some of its lines, which replace all lines of the return. */
export async function importReceipt<Header extends ReturnHeader, Line extends ReturnLine>(
  bill: BillEditor<Header, Line>,
  receipts: ReceiptImport<Header>,
): Promise<void> {
  bill.linesDependOn('fatherId')
  if (bill.hasLines()) {
    await showConfirm({ message: '重新导入单据？会清空明细！' })
    bill.clearLines()
  }
  const { cell, rounded, take, range, copiesFurther } = receipts
  const chosen = await importLines<Receipt, ReturnedLine>(
    { range, find: findReceipts(receipts, bill.header as Header) },
    { cell, rounded, take, houseOf: receivedIn },
  )
  const lines = chosen.map((line) => {
    const taken = copiesFurther ? withOwnFurther(line) : line
    return { ...returnOf(taken), billId: bill.id } as Line
  })
  // A new bill keeps the receipt's prices. A stored bill gets those that its next reading will show.
  if (bill.id) for (const line of lines) bill.family.prepareLine?.(line, bill.header as Header)
  bill.clearLines()
  bill.lines = [...bill.lines, ...lines]
  bill.header.fatherId = chosen.at(-1)?.billId
}

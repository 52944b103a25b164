import { importBill, type SourceBill } from '@/bill-common/bill-import/importBill'
import { dayText } from '@/ui/rows/rows'
import { giveKeys } from '@/bill-common/lines'
import { showConfirm } from '@/ui/messages'
import { stockQuotation } from '../stockQuotation/family'
import { lineOfQuotation, type QuotedLine } from './quotes'
import type { Bill, Header } from './record'

interface Quotation extends SourceBill, Omit<Header, keyof SourceBill> {
  /** How many of the suppliers have answered; see `quotationStates`. */
  quotationState?: number
  details?: QuotedLine[] | null
}

const quotationStates = ['未报价', '部分报价', '已报价']

const cardOf = (bill: Quotation): string[] => [
  `${bill.code ?? ''} ${quotationStates[bill.quotationState ?? -1] ?? ''}`,
  `报价单名称：${bill.quotationName ?? ''}`,
  `报价日期：${dayText(bill.quotationDate)}`,
  `明细数：${bill.sumCount ?? ''}`,
  `有效期：${dayText(bill.validDateBegin)}至${dayText(bill.validDateEnd)}`,
]

/** Replaces all lines of the comparison by those of a quotation, once they are loaded. */
export async function importQuotation(bill: Bill): Promise<void> {
  if (bill.hasLines()) await showConfirm({ message: '重新导入单据？会清空明细！' })

  const { id, code, quotationName, details, ...quoted } = await importBill<Quotation>(
    {
      title: '选择导入报价单',
      dateLabel: '报价日期',
      card: cardOf,
      find: ({ begin, end }, paging) =>
        stockQuotation.requests.list<Quotation>({
          ...{ ...paging, length: paging.size, paged: true },
          ...{ quotationDateStart: begin, quotationDateEnd: end },
          ...{ stockPriceParity: 1, progress: null, originalQuotation: 1 },
        }),
    },
    () => showConfirm({ message: '确定要导入该报价单吗?' }),
  )

  const { buyer, seller, buyerNum, sellerNum, validDateBegin, validDateEnd, questionEmployeeDTO } = quoted
  bill.lines = giveKeys((details ?? []).map(lineOfQuotation))
  Object.assign(bill.header, {
    ...{ buyer, seller, buyerNum, sellerNum, validDateBegin, validDateEnd, questionEmployeeDTO },
    quotationDTO: { id, code, quotationName },
  })
}

import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { inquiryLabels, inquiryMakerRows, inquiryRows } from '@/bill-common/j4/inquiry/inquiryHeader'
import { approvalTurnRows } from '@/bill-common/j4/approval'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { show } from '@/ui/rows/rows'
import { importQuotation } from './importQuotation'
import { lineCell, searchBill } from './lineRules'
import { BILL_TYPE, isSet, type Bill, type Header, type Line } from './record'

const ediLabel = ({ id, planState, ediInteractionFlag }: Header) =>
  id && planState === 1 && isSet('sysStockPriceParitySendEDI')
    ? ['未发送', '已发送'][Number(ediInteractionFlag ?? -1)]
    : undefined

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: [
    {
      name: '表头',
      rows: inquiryRows({ dateLabel: '比价日期', billType: BILL_TYPE, choosesPartners: () => false }),
    },
    {
      name: '更多',
      rows: [
        show('比价单号', ({ code }) => code),
        ...inquiryMakerRows,
        show('报价单号', ({ quotationDTO }) => quotationDTO?.code),
        show('报价名称', ({ quotationDTO }) => quotationDTO?.quotationName),
        ...approvalTurnRows(bill),
      ],
    },
  ],
  states: (header) => [ediLabel(header), ...inquiryLabels(bill)],
  cell: lineCell(bill),
  icons: () => [
    // A stored comparison keeps its quotation.
    { icon: 'import', label: '导入单据', shown: !bill.id, tap: () => importQuotation(bill) },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => false,
})

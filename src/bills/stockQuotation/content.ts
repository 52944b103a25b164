import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { inquiryLabels, inquiryMakerRows, inquiryRows } from '@/bill-common/j4/inquiry/inquiryHeader'
import { approvalTurnRows } from '@/bill-common/j4/useApprovedBill'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { show } from '@/bill-common/rows/rows'
import { addGoods, importRequisition } from './addLines'
import { quotation } from './family'
import { lineCell, searchQuotationLines } from './lineRules'
import { BILL_TYPE, can, type QuotationBill, type QuotationHeader, type QuotationLine } from './record'

/** `applies`: the bill goes through an approval. */
export const contentOf = (
  bill: QuotationBill,
  applies: () => boolean = () => false,
): ContentDefinition<QuotationHeader, QuotationLine> => ({
  tabs: [
    {
      name: '表头',
      rows: inquiryRows({
        dateLabel: '报价日期',
        billType: BILL_TYPE,
        choosesPartners: () => bill.isEditable('header'),
      }),
    },
    {
      name: '更多',
      rows: [
        show('报价单号', ({ code }) => code),
        ...inquiryMakerRows,
        show('原始报价单', ({ fatherCode }) => fatherCode),
        ...approvalTurnRows(applies),
      ],
    },
  ],
  states: (header) => inquiryLabels(quotation, header, applies()),
  cell: lineCell(bill),
  icons: () => [
    { icon: 'down', label: '导入单据', shown: bill.isEditable(), tap: () => importRequisition(bill) },
    { icon: 'add-o', label: '添加品项', shown: bill.isEditable() && can('add'), tap: () => addGoods(bill) },
    searchIcon(bill, searchQuotationLines),
  ],
  canDelete: () => true,
})

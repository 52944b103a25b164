import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { inquiryLabels, inquiryMakerRows, inquiryRows } from '@/bill-common/j4/inquiry/inquiryHeader'
import { approvalTurnRows } from '@/bill-common/j4/approval'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { show } from '@/ui/rows/rows'
import { addGoods, importRequisition } from './addLines'
import { canEdit } from './family'
import { lineCell, searchBill } from './lineRules'
import { BILL_TYPE, can, type Bill, type Header, type Line } from './record'

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: [
    {
      name: '表头',
      rows: inquiryRows({
        dateLabel: '报价日期',
        billType: BILL_TYPE,
        choosesPartners: () => canEdit(bill, 'header'),
      }),
    },
    {
      name: '更多',
      rows: [
        show('报价单号', ({ code }) => code),
        ...inquiryMakerRows,
        show('原始报价单', ({ fatherCode }) => fatherCode),
        ...approvalTurnRows(bill),
      ],
    },
  ],
  states: () => inquiryLabels(bill),
  isHeaderOpen: () => canEdit(bill, 'header'),
  cell: lineCell(bill),
  icons: () => [
    { icon: 'import', label: '导入单据', shown: bill.isEditable(), tap: () => importRequisition(bill) },
    {
      icon: 'addGoods',
      label: '添加品项',
      shown: bill.isEditable() && can('add'),
      tap: () => addGoods(bill),
    },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => true,
})

import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { areDatesDays } from '@/bill-common/editions'
import { approvalTurnLabel } from '@/bill-common/j4/j4Header'
import { supplementRow } from '@/bill-common/j4/receipts/receiptRows'
import { arriveLabel, type OrderedLine } from '@/bill-common/j4/orders/supplierOrder'
import { refusalRow } from '@/bill-common/j4/approval'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { dayOrTimeText, makerRowsWith, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, show, type RowTab, type ShowRow } from '@/ui/rows/rows'
import { lineCell, searchBill } from './lineRules'
import type { Bill, Header } from './record'

const dayRow = (label: string, field: 'businessDate' | 'arriveDate'): ShowRow<Header> => ({
  ...dateRow<Header>({ label, field, type: areDatesDays() ? 'date' : 'datetime' }),
  text: (header) => dayOrTimeText(header[field]),
})

const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      show('供货商', ({ supplierDTO }) => supplierDTO?.name),
      dayRow('业务日期', 'businessDate'),
      dayRow(arriveLabel(), 'arriveDate'),
      show('单据类型', ({ businessTypeDTO }) => businessTypeDTO?.name),
      show('快递服务商', ({ expressProvider }) => expressProvider),
      show('快递单号', ({ expressNo }) => expressNo),
      show('发货描述', ({ deliveryDescribe }) => deliveryDescribe),
    ],
  },
  {
    name: '更多',
    rows: [
      show('门店', ({ shopDTO }) => shopDTO?.name),
      ...makerRowsWith(dayOrTimeText),
      manualCodeRow,
      supplementRow,
      memoRow,
      refusalRow(bill),
    ],
  },
]

export const contentOf = (bill: Bill): ContentDefinition<Header, OrderedLine> => ({
  tabs: headerTabs(bill),
  states: (header) => [['未审核', '已审核'][header.billState ?? -1], approvalTurnLabel(bill)],
  cell: lineCell(bill),
  icons: () => [searchIcon(bill, searchBill)],
  canDelete: () => true,
})

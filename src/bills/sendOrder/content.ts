import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { areDatesDays } from '@/bill-common/editions'
import { approvalTurnLabel } from '@/bill-common/j4/j4Header'
import { supplementRow, switchedDateRow, weighingRow } from '@/bill-common/j4/receipts/receiptRows'
import { refusalRow } from '@/bill-common/j4/approval'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { dayOrTimeText, makerRowsWith, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { show, type RowTab } from '@/ui/rows/rows'
import { lineCell, searchBill } from './lineRules'
import { isOn, type Bill, type Header, type Line } from './record'

function headerTabs(bill: Bill): RowTab<Header>[] {
  const orderDate = (label: string, field: 'orderDate' | 'arriveDate') => ({
    ...show<Header>(label, (header) => dayOrTimeText(header[field])),
    shown: () => !areDatesDays(),
  })
  const isOpen = () => bill.isEditable('header')

  return [
    {
      name: '表头',
      rows: [
        show('供货商', ({ supplierDTO }) => supplierDTO?.name),
        show('门店', ({ shopDTO }) => shopDTO?.name),
        show('系统单号', ({ sysbillCode }) => sysbillCode),
        switchedDateRow({
          label: '业务日期',
          type: areDatesDays() ? 'date' : 'datetime',
          text: ({ businessDate }) => dayOrTimeText(businessDate),
          isOn: () => isOn('editBusinessDate'),
          isOpen,
          invites: isOpen,
        }),
        show('单据类型', ({ businessTypeDTO }) => businessTypeDTO?.name),
        { ...manualCodeRow, disabled: () => isOn('modifyCode') },
        weighingRow,
      ],
    },
    {
      name: '更多',
      rows: [
        ...makerRowsWith(dayOrTimeText),
        orderDate('订货日期', 'orderDate'),
        orderDate('到货日期', 'arriveDate'),
        supplementRow,
        memoRow,
        refusalRow(bill),
      ],
    },
  ]
}

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill),
  states: (header) => [
    ['未审核', '已审核'][header.billState ?? -1],
    header.weightState === 1 ? '待称重' : undefined,
    approvalTurnLabel(bill),
  ],
  cell: lineCell(bill),
  icons: () => [searchIcon(bill, searchBill)],
  canDelete: () => false,
})

import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { runSteps } from '@/bill-common/actions'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { supplementRow, weighingRow } from '@/bill-common/j4/receipts/receiptRows'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, show, timeText, type RowTab } from '@/ui/rows/rows'
import { store } from '@/core/state/store'
import { saveAtOnce } from './actions'
import { countPassed, lineCell, searchBill } from './lineRules'
import { can, type Bill, type Header, type Line } from './record'

const mayChangeDate = () => store.systemParams.shopStraightInBillEditWorkDate === 0 || can('mdfWorkDate')

const headerTabs: RowTab<Header>[] = [
  {
    name: '表头',
    rows: [
      show('配送中心', ({ rdcDTO }) => rdcDTO?.name),
      show('门店', ({ shopDTO }) => shopDTO?.name),
      show('系统单号', ({ sysbillCode }) => sysbillCode),
      dateRow({ label: '业务日期', field: 'businessDate', disabled: () => !mayChangeDate() }),
      show('单据类型', ({ businessTypeDTO }) => businessTypeDTO?.name),
      manualCodeRow,
      weighingRow,
    ],
  },
  {
    name: '更多',
    rows: [
      ...makerRows,
      show('订货日期', ({ orderDate }) => timeText(orderDate)),
      show('到货日期', ({ arriveDate }) => timeText(arriveDate)),
      supplementRow,
      memoRow,
    ],
  },
]

/** Counts goods and saves at once, so that no count is lost. */
async function count(bill: Bill): Promise<void> {
  bill.lines = await countPassed(bill)
  await runSteps(bill, saveAtOnce)
}

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs,
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  icons: () => [
    {
      icon: 'scanByHandheld',
      label: '红外扫码',
      shown: bill.isEditable() && can('scanBarCodesPDA'),
      tap: () => count(bill),
    },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => false,
})

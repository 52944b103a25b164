import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, show, type RowTab } from '@/ui/rows/rows'
import { inShop, outShop } from '@/bill-common/j4/transfers/sides'
import { lineCell, searchBill } from './lineRules'
import { dateLabel, type Bill, type Header, type Line } from './record'

const headerTabs = (): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      show(outShop(), ({ outShopDTO }) => outShopDTO?.name),
      show('调出仓库', ({ outHouseDTO }) => outHouseDTO?.name),
      show(inShop(), ({ inShopDTO }) => inShopDTO?.name),
      show('调入仓库', ({ inHouseDTO }) => inHouseDTO?.name),
      show('系统单号', ({ sysbillCode }) => sysbillCode),
      dateRow({ label: dateLabel(), field: 'businessDate' }),
      memoRow,
    ],
  },
  {
    name: '更多',
    rows: [
      ...makerRows,
      manualCodeRow,
      { kind: 'number', label: '运费', field: 'freight' },
      { kind: 'number', label: '件数', field: 'pieceAmount', decimals: 'none', min: 1 },
    ],
  },
]

/** Lines can't be added or deleted: the server decides what a shipment contains. */
export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  icons: () => [searchIcon(bill, searchBill)],
  canDelete: () => false,
})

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
      show('运费', ({ freight }) => freight),
      show('件数', ({ pieceAmount }) => pieceAmount),
    ],
  },
]

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  icons: () => [searchIcon(bill, searchBill)],
  canDelete: () => false,
})

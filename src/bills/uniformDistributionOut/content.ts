import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchLines } from '@/bill-common/line-list/linePopups'
import { addLines } from './addLines'
import { headerTabs } from './headerRows'
import { lineCell } from './lineRules'
import {
  allows,
  can,
  houseOf,
  type DistributionBill,
  type DistributionHeader,
  type DistributionLine,
} from './record'

const houseLabel = '出库仓库：'

const searchBill = (bill: DistributionBill): Promise<DistributionLine[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    houseLabel,
    canDelete: true,
    disabled: !bill.isEditable() || !can('save'),
  })

export const contentOf = (
  bill: DistributionBill,
): ContentDefinition<DistributionHeader, DistributionLine> => ({
  tabs: headerTabs(bill),
  states: (header) => stateLabels(header),
  cell: lineCell(bill),
  houseLabel,
  icons: () => [
    {
      icon: 'add-o',
      label: '添加品项',
      shown: bill.isEditable() && allows(bill.header, 'lines'),
      tap: () => addLines(bill),
    },
    { icon: 'search', label: '搜索品项', tap: async () => (bill.lines = await searchBill(bill)) },
  ],
  canDelete: () => true,
})

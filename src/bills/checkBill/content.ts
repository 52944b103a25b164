import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { headerTabs } from './headerRows'
import { lineCell } from './lineRules'
import { addGoods } from './pickGoods'
import { viewProductDates } from './productDates'
import type { CheckBill, CheckHeader, CheckLine } from './record'
import { searchCheckLines } from './searches'

export const contentOf = (bill: CheckBill): ContentDefinition<CheckHeader, CheckLine> => ({
  tabs: headerTabs(),
  states: (header) => stateLabels(header),
  cell: lineCell(bill, { dates: (line) => viewProductDates(bill, line) }),
  inRanges: true,
  icons() {
    const { planId, hasSumBatch } = bill.header
    const isMerged = bill.isEditable() && Boolean(hasSumBatch)
    const isFree = isMerged && !planId
    return [
      { icon: 'search', label: '搜索品项', tap: async () => (bill.lines = await searchCheckLines(bill)) },
      { icon: 'add-o', label: '添加品项', shown: isFree, tap: () => addGoods(bill) },
    ]
  },
  canDelete: () => !bill.header.planId,
})

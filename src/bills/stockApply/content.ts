import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { liveLines } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { readNumber } from '@/core/pure/numbers'
import { addLines } from './addLines'
import { headerTabs } from './headerRows'
import { lineCell, searchBill } from './lineRules'
import type { Bill, Header, Line } from './record'

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  summary: () =>
    `非税金额：${round(liveLines(bill.lines).reduce((sum, { consultMoney }) => sum + readNumber(consultMoney), 0))}`,
  icons: () => [
    { icon: 'addGoods', label: '添加品项', shown: bill.isEditable(), tap: () => addLines(bill) },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => true,
})

import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { netTotal } from '@/bill-common/j4/figures/netTotal'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { addLines } from './addLines'
import { headerTabs } from './headerRows'
import { lineCell, searchBill } from './lineRules'
import type { Bill, Header, Line } from './record'

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  summary: () => netTotal(bill.lines, 'consultMoney'),
  icons: () => [
    { icon: 'addGoods', label: '添加品项', shown: bill.isEditable(), tap: () => addLines(bill) },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => true,
})

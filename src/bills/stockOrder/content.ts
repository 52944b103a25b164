import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { netTotal } from '@/bill-common/j4/figures/netTotal'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { addLines } from './addLines'
import { isOpenToApprover } from './family'
import { headerTabs, isMemoOpen } from './headerRows'
import { lineCell, searchBill } from './lineRules'
import { isOwn, may, type Bill, type Header, type Line } from './record'

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  isHeaderOpen: () => isMemoOpen(bill),
  cell: lineCell(bill),
  summary: () => may(bill.header, 'net') && netTotal(bill.lines, 'money'),
  icons: () => [
    {
      icon: 'addGoods',
      label: '添加品项',
      shown:
        bill.isEditable() &&
        isOwn(bill.header) &&
        !bill.header.fatherId &&
        // An approver may correct the order, but not add to it.
        !isOpenToApprover(bill.header),
      tap: () => addLines(bill),
    },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => true,
})

import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { liveLines } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { readNumber } from '@/core/pure/numbers'
import { addLines } from './addLines'
import { isOpenToApprover } from './family'
import { headerTabs, isMemoOpen } from './headerRows'
import { lineCell, searchBill } from './lineRules'
import { isOwn, type Bill, type Header, type Line } from './record'

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  isHeaderOpen: () => bill.isEditable('header') || isMemoOpen(bill),
  cell: lineCell(bill),
  summary: () =>
    `非税金额：${round(liveLines(bill.lines).reduce((sum, { money }) => sum + readNumber(money), 0))}`,
  icons: () => [
    {
      icon: 'addGoods',
      label: '添加品项',
      shown:
        bill.isEditable() &&
        isOwn(bill.header) &&
        !bill.header.fatherId &&
        // An approver corrects what was ordered, and adds nothing.
        !isOpenToApprover(bill.header),
      tap: () => addLines(bill),
    },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => true,
})

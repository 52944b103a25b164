import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { liveLines } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { readNumber } from '@/core/pure/numbers'
import { addLines } from './addLines'
import { isOpenToApprover } from './family'
import { headerTabs, isMemoOpen } from './headerRows'
import { lineCell, searchPurchased } from './lineRules'
import { isOn, isOwn, type PurchaseBill, type PurchaseHeader, type PurchaseLine } from './record'

/** `applies`: the order goes through an approval. */
export const contentOf = (
  bill: PurchaseBill,
  applies: () => boolean = () => false,
): ContentDefinition<PurchaseHeader, PurchaseLine> => ({
  tabs: headerTabs(bill, applies),
  states: (header) => stateLabels(header, applies() && isOn('sysEnableApproval')),
  isHeaderOpen: () => bill.isEditable('header') || isMemoOpen(bill, applies),
  cell: lineCell(bill),
  summary: () =>
    `非税金额：${round(liveLines(bill.lines).reduce((sum, { money }) => sum + readNumber(money), 0))}`,
  icons: () => [
    {
      icon: 'add-o',
      label: '添加品项',
      shown:
        bill.isEditable() &&
        isOwn(bill.header) &&
        !bill.header.fatherId &&
        // An approver corrects what was ordered, and adds nothing.
        !isOpenToApprover(bill.header),
      tap: () => addLines(bill),
    },
    searchIcon(bill, searchPurchased),
  ],
  canDelete: () => true,
})

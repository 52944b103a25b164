import { openDraft } from '../line-list/openDraft'
import { withoutTicks } from '../line-list/useTicks'
import type { BillLine } from '../lines'
import type { QuickIssue } from './quickIssue'
import QuickIssuePage from './QuickIssuePage.vue'

/** Lets the user issue received goods to a department at once. The bill itself doesn't change. */
export const issueGoods = <Line extends BillLine>(
  lines: readonly Line[],
  quickIssue: QuickIssue<Line>,
): Promise<unknown> =>
  openDraft(QuickIssuePage, lines, (draft: Line[]) => {
    withoutTicks(draft)
    return { quickIssue }
  })

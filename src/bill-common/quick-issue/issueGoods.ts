import { deepCopy } from '@/core/pure/records'
import type { BillLine } from '../lines'
import { openPopup } from '../popups/popups'
import type { QuickIssue } from './quickIssue'
import QuickIssuePage from './QuickIssuePage.vue'

/** Lets the user issue received goods to a department at once. The bill itself stays as it is. */
export const issueGoods = <Line extends BillLine>(
  lines: readonly Line[],
  quickIssue: QuickIssue<Line>,
): Promise<unknown> =>
  openPopup(QuickIssuePage, {
    lines: deepCopy([...lines]),
    quickIssue: quickIssue as object as QuickIssue<BillLine>,
  })

import { openPopup } from '@/bill-common/popups/popups'
import type { AcceptanceGroup } from './acceptance'
import AcceptancePage from './AcceptancePage.vue'
import type { Line } from './record'

export interface Acceptance {
  title?: string
  /** The open bill; without it the groups of all bills are shown. */
  billId?: string
  disabled: boolean
  /** Takes note of a line whose acceptance is stored. */
  accepted?: (line: Line) => unknown
}

/** Lets the staff accept goods by group. Each line is stored at once; ends when the page is closed. */
export const acceptGroups = (groups: AcceptanceGroup[], acceptance: Acceptance): Promise<unknown> =>
  openPopup(AcceptancePage, { groups, ...acceptance }).catch(() => undefined)

import { openPopup } from '@/ui/popups/popups'
import type { AcceptanceGroup } from './acceptance'
import AcceptancePage from './AcceptancePage.vue'
import type { Line } from './record'

export interface Acceptance {
  title?: string
  /** The id of the open bill. Without it, the groups of all bills are shown. */
  billId?: string
  disabled: boolean
  /** Called with each line whose acceptance is stored. */
  accepted?: (line: Line) => unknown
}

/** Lets the staff accept goods by group. Resolves when the page is closed. */
export const acceptGroups = (groups: AcceptanceGroup[], acceptance: Acceptance): Promise<unknown> =>
  openPopup(AcceptancePage, { groups, ...acceptance }).catch(() => undefined)

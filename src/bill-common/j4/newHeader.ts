import { thisMoment } from '@/core/pure/dates'
import { store } from '@/core/state/store'
import type { Named } from '../family'

/**
 * Returns the user's organisation for a new bill. It is empty for users of the whole enterprise, and for
 * kinds that are missing in `kinds`: "0" stores, "1" centres, "2" areas.
 */
export function ownShop(kinds = ['0', '1', '2']): Named {
  const { loginerOrganType, loginerShopId, loginerShopName } = store.loginer
  const isOwn = loginerShopId && kinds.includes(loginerOrganType)
  return isOwn ? { id: loginerShopId, name: loginerShopName } : {}
}

/** Returns the header fields that every new bill starts with. */
export const newHeader = () => ({
  businessDate: thisMoment(),
  billEmp: '',
  billMemo: '',
  billState: 0,
  updateIndicator: 'Append',
})

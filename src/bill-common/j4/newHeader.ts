import { thisMoment } from '@/core/pure/dates'
import { store } from '@/core/state/store'
import type { Named } from '../family'

/**
 * Where a new bill begins: only users of the whole enterprise have no organisation of their own. `kinds` leaves
 * out others: "0" stores, "1" centres, "2" areas.
 */
export function ownShop(kinds = ['0', '1', '2']): Named {
  const { loginerOrganType, loginerShopId, loginerShopName } = store.loginer
  const isOwn = loginerShopId && kinds.includes(loginerOrganType)
  return isOwn ? { id: loginerShopId, name: loginerShopName } : {}
}

/** What each new bill begins with. */
export const newHeader = () => ({
  businessDate: thisMoment(),
  billEmp: '',
  billMemo: '',
  billState: 0,
  updateIndicator: 'Append',
})

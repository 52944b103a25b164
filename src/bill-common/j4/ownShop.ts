import { store } from '@/core/state/store'
import type { Named } from '../family'

/** Where a new bill begins: only users of the whole enterprise have no organisation of their own. */
export function ownShop(): Named {
  const { loginerOrganType, loginerShopId, loginerShopName } = store.loginer
  const isOwn = loginerShopId && ['0', '1', '2'].includes(loginerOrganType)
  return isOwn ? { id: loginerShopId, name: loginerShopName } : {}
}

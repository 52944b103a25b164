import { store } from '@/core/state/store'
import { $qyBaseApi } from '@/server'

/** The address of what the server keeps for the signed-in user. */
export function userUrl(path: string): string {
  const { loginerShopId, loginerId } = store.loginer
  return `${$qyBaseApi.url}/accounts/${loginerShopId}/users/${loginerId}${path}`
}

import { getAppType, type AppType } from '@/core/pure/appType'
import { secureHostList } from '@/core/pure/settings'
import { store } from '@/core/state/store'

/** The start of every request path. */
export const $qyBaseApi = { url: '/mbapi' }

/** Returns a path under the user's organisation, or under another one. */
export const shopUrl = (path: string, shopId = store.loginer.loginerShopId): string =>
  `${$qyBaseApi.url}/accounts/${shopId}${path}`

/** Returns a path under the signed-in user, in the user's own organisation or another one. */
export const userUrl = (path: string, shopId = store.loginer.loginerShopId): string =>
  `${$qyBaseApi.url}/accounts/${shopId}/users/${store.loginer.loginerId}${path}`

const contextPaths: Record<string, string | undefined> = { cld: '/cldpoint', j4: '' }

/** Returns the server's address without a scheme; false for an unknown app type. */
export function $qyGetBaseUrl(appType?: AppType): string
export function $qyGetBaseUrl(appType: string): string | false
export function $qyGetBaseUrl(appType: string = getAppType(store.netAddressX)): string | false {
  const contextPath = contextPaths[appType]
  if (contextPath === undefined) {
    console.warn('无法识别当前应用类型')
    return false
  }
  return store.netAddressX + contextPath
}

export function getServerOrigin(): string {
  const base = $qyGetBaseUrl()
  const isSecure = secureHostList.some(({ address }) => base.includes(address))
  return `${isSecure ? 'https' : 'http'}://${base}`
}

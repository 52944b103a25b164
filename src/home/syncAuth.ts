import { $qyAuthModule, type PermissionMap } from '@/core/pure/permissions'
import { signedIn } from '@/core/router'
import { store } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'

/** Returns the signed-in user's permissions; rejects without a message if the response has none. */
export async function getAuth(autoErrorMsg = true): Promise<PermissionMap> {
  const { functionMapData } = await $qyHttp.requestGet<{ functionMapData?: PermissionMap[] }>({
    url: userUrl('/function'),
    loading: false,
    autoErrorMsg,
  })
  if (!functionMapData?.[0]) throw 'no permission map'
  return functionMapData[0]
}

export function commitAuth(permissions: PermissionMap): void {
  store.SET_AUTH_LOCAL_JSON({
    billAuth: $qyAuthModule.qyAuthInit(permissions),
    billSysAuth: $qyAuthModule.qySysAuthInit(permissions),
    reportFormAuth: $qyAuthModule.qyReportFormAuthInit(permissions),
  })
}

/** Clears functions, switches and reports when their user signs out. */
export const forgetAuth = (): void => commitAuth({})

/** The user whose permissions are in the store, which keeps them over a restart. */
let owner = signedIn()
/**
 * Clears another user's permissions. The same user keeps them after a new sign-in,
 * until they are loaded again.
 */
export const forgetOthersAuth = (): void => void (owner === signedIn() || forgetAuth())

/** Loads the current permissions into the store. */
export async function syncAuth(autoErrorMsg?: boolean): Promise<PermissionMap> {
  const permissions = await getAuth(autoErrorMsg)
  commitAuth(permissions)
  owner = signedIn()
  return permissions
}

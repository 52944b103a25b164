import { $qyAuthModule, type PermissionMap } from '@/core/pure/permissions'
import { signedIn } from '@/core/router'
import { store } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'

/** The signed-in user's permission map; fails without a message for an answer that has none. */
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

/** Rights, switches and reports belong to one user: they go when he signs out. */
export const forgetAuth = (): void => commitAuth({})

/** Whose rights the store holds. They have outlived a restart together with his sign-in. */
let owner = signedIn()
/** Nobody has those of the user before. Whoever has only signed in anew keeps his own until they have been read again. */
export const forgetOthersAuth = (): void => void (owner === signedIn() || forgetAuth())

/** Settles when the store holds the permissions that the server grants now. */
export async function syncAuth(autoErrorMsg?: boolean): Promise<PermissionMap> {
  const permissions = await getAuth(autoErrorMsg)
  commitAuth(permissions)
  owner = signedIn()
  return permissions
}

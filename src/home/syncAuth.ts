import { $qyAuthModule, type PermissionMap } from '@/core/pure/permissions'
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

/** Rights, switches and reports belong to one user: they go when he signs out, or somebody else signs in. */
export const forgetAuth = (): void => commitAuth({})

/** Settles when the store holds the permissions that the server grants now. */
export async function syncAuth(autoErrorMsg?: boolean): Promise<PermissionMap> {
  const permissions = await getAuth(autoErrorMsg)
  commitAuth(permissions)
  return permissions
}

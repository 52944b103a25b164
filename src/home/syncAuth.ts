import { endWithoutResult } from '@/core/pure/never'
import { $qyAuthModule, type PermissionMap } from '@/core/pure/permissions'
import { store } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'

/** The signed-in user's permission map; an answer without one ends the call without result. */
export async function getAuth(): Promise<PermissionMap> {
  const { functionMapData } = await $qyHttp.requestGet<{ functionMapData?: PermissionMap[] }>({
    url: userUrl('/function'),
    loading: false,
  })
  return functionMapData?.[0] ?? endWithoutResult()
}

export function commitAuth(permissions: PermissionMap): void {
  store.SET_AUTH_LOCAL_JSON({
    billAuth: $qyAuthModule.qyAuthInit(permissions),
    billSysAuth: $qyAuthModule.qySysAuthInit(permissions),
    reportFormAuth: $qyAuthModule.qyReportFormAuthInit(permissions),
  })
}

/** Settles when the store holds the permissions that the server grants now. */
export async function syncAuth(): Promise<PermissionMap> {
  const permissions = await getAuth()
  commitAuth(permissions)
  return permissions
}

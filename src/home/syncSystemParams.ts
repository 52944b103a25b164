import { store, type SystemParams } from '@/core/state/store'
import { $qyHttp } from '@/server'
import { userUrl } from './userUrl'

type ParameterRecord = SystemParams & { sysPointSize?: number; sysMoneyPointSize?: number }

/** Brings the server's parameters, which every screen works by, into the store. */
export async function syncSystemParams(): Promise<SystemParams> {
  const answer = await $qyHttp.requestGet<{ systemParams?: ParameterRecord[] }>({
    url: userUrl('/systemParams'),
  })
  const systemParams = answer.systemParams?.[0] ?? {}
  const { sysPointSize = 0, sysMoneyPointSize = 0 } = systemParams
  store.SET_STATE_LOCAL({ sysPointSize, sysMoneyPointSize })
  store.SET_SYSTEM_PARAMS_CLD({ state: systemParams })
  store.SET_STATE_LOCAL_JSON({ systemParams })
  return systemParams
}

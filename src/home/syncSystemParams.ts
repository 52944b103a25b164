import { store, type SystemParams } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'

type ParameterRecord = SystemParams & { sysPointSize?: number | null; sysMoneyPointSize?: number | null }

/** Loads the server's parameters into the store. */
export async function syncSystemParams(): Promise<void> {
  const answer = await $qyHttp.requestGet<{ systemParams?: ParameterRecord[] }>({
    url: userUrl('/systemParams'),
  })
  const systemParams = answer.systemParams?.[0]
  if (!systemParams) return
  // Keeps the old decimals if the server leaves them out: without any, all amounts would be rounded.
  const sysPointSize = systemParams.sysPointSize ?? store.sysPointSize
  const sysMoneyPointSize = systemParams.sysMoneyPointSize ?? store.sysMoneyPointSize
  store.SET_STATE_LOCAL({ sysPointSize, sysMoneyPointSize })
  store.SET_SYSTEM_PARAMS_CLD({ state: systemParams })
  store.SET_STATE_LOCAL_JSON({ systemParams })
}

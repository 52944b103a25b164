import { store, type SystemParams } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'

type ParameterRecord = SystemParams & { sysPointSize?: number | null; sysMoneyPointSize?: number | null }

/** Brings the server's parameters, which every screen works by, into the store. */
export async function syncSystemParams(): Promise<void> {
  const answer = await $qyHttp.requestGet<{ systemParams?: ParameterRecord[] }>({
    url: userUrl('/systemParams'),
  })
  const systemParams = answer.systemParams?.[0]
  if (!systemParams) return
  // What the server leaves out stays as it was: no decimals at all would round every amount.
  const sysPointSize = systemParams.sysPointSize ?? store.sysPointSize
  const sysMoneyPointSize = systemParams.sysMoneyPointSize ?? store.sysMoneyPointSize
  store.SET_STATE_LOCAL({ sysPointSize, sysMoneyPointSize })
  store.SET_SYSTEM_PARAMS_CLD({ state: systemParams })
  store.SET_STATE_LOCAL_JSON({ systemParams })
}

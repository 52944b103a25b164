import { store, type SystemParams } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'

type ParameterRecord = SystemParams & { sysPointSize?: number; sysMoneyPointSize?: number }

/** Brings the server's parameters, which every screen works by, into the store. */
export async function syncSystemParams(): Promise<void> {
  const answer = await $qyHttp.requestGet<{ systemParams?: ParameterRecord[] }>({
    url: userUrl('/systemParams'),
  })
  const systemParams = answer.systemParams?.[0]
  // Without an answer the last ones hold: no decimals at all would round every amount.
  if (!systemParams) return
  const { sysPointSize = 0, sysMoneyPointSize = 0 } = systemParams
  store.SET_STATE_LOCAL({ sysPointSize, sysMoneyPointSize })
  store.SET_SYSTEM_PARAMS_CLD({ state: systemParams })
  store.SET_STATE_LOCAL_JSON({ systemParams })
}

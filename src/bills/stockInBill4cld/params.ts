import { store } from '@/core/state/store'
import { $qyApi } from '@/server'

const names = ['unScanItemFlag', 'sameGoodsFlag', 'assistUnitSynchroFlag', 'scanItemAddMethod']

/** What an audit does with lines that nobody has scanned; "0" leaves it to the user. */
export const unscannedRule = (): string => String(store.systemParamsCld.stockIn_unScanItemFlag ?? '0')

/** Reads the parameters of the bill type. */
export async function readParams(): Promise<void> {
  const { baseDataVO } = await $qyApi<{ baseDataVO: { key: string; value: unknown }[] }>(
    'stockInBill4cld.getSystemParams',
  )
  const params = Object.fromEntries(baseDataVO.map(({ key, value }) => [key, value]))
  store.ADD_SYSTEM_PARAMS_CLD({
    state: Object.fromEntries(names.map((name) => [`stockIn_${name}`, params[name]])),
  })
}

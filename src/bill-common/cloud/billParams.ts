import { store } from '@/core/state/store'
import { callApi } from '@/server'

type BillWithParams = 'stockInBill4cld' | 'distributionOutBill4cld' | 'centerCheckBill4cld'

/**
 * Reads parameters of a bill type into the store, where their names have a prefix: `stockIn_sameGoodsFlag`.
 * `keys` holds the server's names where they differ.
 */
export function readBillParams(
  operations: BillWithParams,
  prefix: string,
  names: readonly string[],
  keys: Partial<Record<string, string>> = {},
): Promise<void> {
  return callApi<{ baseDataVO?: { key: string; value: unknown }[] }>(`${operations}.getSystemParams`).then(
    ({ baseDataVO = [] }) => {
      const params = Object.fromEntries(baseDataVO.map(({ key, value }) => [key, value]))
      store.ADD_SYSTEM_PARAMS_CLD({
        state: Object.fromEntries(names.map((name) => [`${prefix}_${name}`, params[keys[name] ?? name]])),
      })
    },
  )
}

import { store } from '@/core/state/store'
import { $qyApi } from '@/server'

type BillWithParams = 'stockInBill4cld' | 'distributionOutBill4cld'

/** Reads parameters of a bill type, which the store holds under its own prefix: `stockIn_sameGoodsFlag`. */
export async function readBillParams(
  operations: BillWithParams,
  prefix: string,
  names: readonly string[],
): Promise<void> {
  const { baseDataVO } = await $qyApi<{ baseDataVO: { key: string; value: unknown }[] }>(
    `${operations}.getSystemParams`,
  )
  const params = Object.fromEntries(baseDataVO.map(({ key, value }) => [key, value]))
  store.ADD_SYSTEM_PARAMS_CLD({
    state: Object.fromEntries(names.map((name) => [`${prefix}_${name}`, params[name]])),
  })
}

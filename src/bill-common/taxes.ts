import { toFixedZPX } from '@/core/pure/numbers'
import { store, type TaxRate } from '@/core/state/store'
import { $qyBaseApi, $qyHttp } from '@/server'

/** The tax rates that a line may carry, as the server lists them now. */
export async function getTaxes(): Promise<TaxRate[]> {
  const { loginerShopId, loginerId } = store.loginer
  const { taxes = [] } = await $qyHttp.requestGet<{ taxes?: { tax: number }[] }>({
    url: `${$qyBaseApi.url}/accounts/${loginerShopId}/users/${loginerId}/systemParams/taxes`,
  })
  return taxes.map((rate) => ({ ...rate, id: rate.tax, name: `${toFixedZPX(rate.tax * 100, 2, false)}%` }))
}

export async function syncTaxes(): Promise<TaxRate[]> {
  const taxes = await getTaxes()
  store.SET_STATE_LOCAL_JSON({ taxes })
  return taxes
}

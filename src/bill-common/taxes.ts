import { readNumber, toFixedZPX } from '@/core/pure/numbers'
import { store, type TaxRate } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'
import { chooseOne } from './popups/choices'

/** "6.5%" for the fraction 0.065. */
export const taxText = (tax: unknown): string => `${toFixedZPX(readNumber(tax) * 100, 2, false)}%`

/** Reads the tax rates that a line may carry, and keeps them. */
export async function syncTaxes(): Promise<TaxRate[]> {
  const answer = await $qyHttp.requestGet<{ taxes?: { tax: number }[] }>({
    url: userUrl('/systemParams/taxes'),
  })
  const taxes = (answer.taxes ?? []).map((rate) => ({ ...rate, id: rate.tax, name: taxText(rate.tax) }))
  store.SET_STATE_LOCAL_JSON({ taxes })
  return taxes
}

/** Offers the rates for a line. Cloud bills store the percentage, the others the fraction. */
export const chooseTax = async (): Promise<TaxRate> => chooseOne(await syncTaxes())

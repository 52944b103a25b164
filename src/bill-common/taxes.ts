import { dropNoise, readNumber, toFixedParseNumber, toFixedZPX } from '@/core/pure/numbers'
import { store, type TaxRate } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'
import { chooseOne } from '@/ui/popups/choices'
import { whileOnTop } from '@/ui/popups/popups'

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

/** For screens that read rates of the cloud server, where the device knows none yet: `rateFrom` goes by them. */
export const knowTaxes = async (): Promise<void> => {
  if (!store.taxes.length) await syncTaxes()
}

/** Offers the rates for a line. Choosing the one that it has changes nothing. */
export const chooseTax = async (current: unknown): Promise<number> =>
  (await chooseOne(await whileOnTop(syncTaxes()), readNumber(current))).tax

// In the app rates are fractions. The cloud server has them in percent, but sends some as fractions, too.

export const percentOf = (rate: unknown): number => toFixedParseNumber(readNumber(rate) * 100, 2)

/** Below 1 it is a fraction, unless only the percentage is one of the rates that there are: 0.5 %. */
export function rateFrom(sent: unknown): number {
  const rate = readNumber(sent)
  const asPercentage = dropNoise(rate / 100)
  const exists = (fraction: number) => store.taxes.some(({ tax }) => tax === fraction)
  return rate < 1 && (exists(rate) || !exists(asPercentage)) ? rate : asPercentage
}

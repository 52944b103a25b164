import { dropNoise, readNumber, toFixedParseNumber, toFixedZPX } from '@/core/pure/numbers'
import { store, type TaxRate } from '@/core/state/store'
import { $qyHttp, userUrl } from '@/server'
import { chooseOne } from '@/ui/popups/choices'
import { whileOnTop } from '@/ui/popups/popups'

/** "6.5%" for the fraction 0.065. */
export const taxText = (tax: unknown): string => `${toFixedZPX(readNumber(tax) * 100, 2, false)}%`

/** Reads the tax rates for lines, and stores them on the device. */
export async function syncTaxes(): Promise<TaxRate[]> {
  const answer = await $qyHttp.requestGet<{ taxes?: { tax: number }[] }>({
    url: userUrl('/systemParams/taxes'),
  })
  const taxes = (answer.taxes ?? []).map((rate) => ({ ...rate, id: rate.tax, name: taxText(rate.tax) }))
  store.SET_STATE_LOCAL_JSON({ taxes })
  return taxes
}

/** Reads the tax rates if the device has none yet: `rateFrom` needs them. */
export const knowTaxes = async (): Promise<void> => {
  if (!store.taxes.length) await syncTaxes()
}

/** Lets the user choose a rate. Choosing the current one ends the action. */
export const chooseTax = async (current: unknown): Promise<number> =>
  (await chooseOne(await whileOnTop(syncTaxes()), readNumber(current))).tax

// The app holds rates as fractions. The cloud server sends most as percentages, but some as fractions.

export const percentOf = (rate: unknown): number => toFixedParseNumber(readNumber(rate) * 100, 2)

/**
 * Reads a rate of the cloud server. Below 1 it is a fraction, unless only the percentage is a known rate, such
 * as 0.5 %.
 */
export function rateFrom(sent: unknown): number {
  const rate = readNumber(sent)
  const asPercentage = dropNoise(rate / 100)
  const exists = (fraction: number) => store.taxes.some(({ tax }) => tax === fraction)
  return rate < 1 && (exists(rate) || !exists(asPercentage)) ? rate : asPercentage
}

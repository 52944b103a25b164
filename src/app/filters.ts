import { setDate, setDateTime } from '@/core/pure/dates'
import { readNumber, toFixedZPX } from '@/core/pure/numbers'

interface PriceOptions {
  len?: number
  pushZero?: boolean
}

/** Display filters: functions that every template can use. */
export const filters = {
  filterPrice: (value: unknown, { len = 2, pushZero = true }: PriceOptions): string =>
    toFixedZPX(readNumber(value), len, pushZero),

  /** A rate held as a fraction, shown as its percentage without a sign. */
  filterTaxes: (rate: unknown): string => toFixedZPX(readNumber(rate) * 100, 2, false),

  filterDateYMD: (time: Date | number): string => setDate(time),

  /** Shows the seconds too, although its name ends in minutes. */
  filterDateYMDHM: (time: Date | number): string => setDateTime(time),
}

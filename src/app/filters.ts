import { setDate, setDateTime } from '@/core/pure/dates'
import { readNumber, toFixedZPX } from '@/core/pure/numbers'

interface PriceOptions {
  len?: number
  pushZero?: boolean
}

type Time = Date | number | '' | null | undefined

/** Nothing is shown for a date that is missing: it would read as today, or as 1970. */
const ifGiven = (time: Time, write: (time: Date | number) => string) => (time ? write(time) : '')

/** Display filters: functions that every template can use. */
export const filters = {
  filterPrice: (value: unknown, { len = 2, pushZero = true }: PriceOptions): string =>
    toFixedZPX(readNumber(value), len, pushZero),

  /** A rate held as a fraction, shown as its percentage without a sign. */
  filterTaxes: (rate: unknown): string => toFixedZPX(readNumber(rate) * 100, 2, false),

  filterDateYMD: (time: Time): string => ifGiven(time, setDate),

  /** Shows the seconds too, although its name ends in minutes. */
  filterDateYMDHM: (time: Time): string => ifGiven(time, setDateTime),
}

import { setDate, setDateTime } from '@/core/pure/dates'
import { readNumber, toFixedZPX } from '@/core/pure/numbers'

interface PriceOptions {
  len?: number
  pushZero?: boolean
}

type Time = Date | number | '' | null | undefined

/** Returns "" for a missing date, which would otherwise show as today or 1970. */
const ifGiven = (time: Time, write: (time: Date | number) => string) => (time ? write(time) : '')

/** Display filters, available as functions in every template. */
export const filters = {
  filterPrice: (value: unknown, { len = 2, pushZero = true }: PriceOptions): string =>
    toFixedZPX(readNumber(value), len, pushZero),

  /** Shows a rate such as 0.13 as "13". */
  filterTaxes: (rate: unknown): string => toFixedZPX(readNumber(rate) * 100, 2, false),

  filterDateYMD: (time: Time): string => ifGiven(time, setDate),

  /** Shows seconds too, despite its name. */
  filterDateYMDHM: (time: Time): string => ifGiven(time, setDateTime),
}

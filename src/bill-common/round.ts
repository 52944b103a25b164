import { readNumber, toFixedParseNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'

/** Rounds to the decimals of amounts, as the server sets them. Returns 0 if `figure` is no number. */
export const round = (figure: unknown): number => toFixedParseNumber(figure, store.sysPointSize)

/** Rounds to the decimals of prices and moneys. */
export const roundMoney = (figure: unknown): number => toFixedParseNumber(figure, store.sysMoneyPointSize)

/** Returns how much of `whole` is missing; undefined if `whole` isn't set. */
export const lackOf = (whole: unknown, part: unknown): number | undefined =>
  whole == null ? undefined : round(readNumber(whole) - readNumber(part))

import { computed } from 'vue'
import { readNumber, toFixedParseNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'

// Computed, since a long bill rounds thousands of figures while it opens, and reading the store each time is slow.

/** The decimals of amounts, as the server sets them. */
export const amountDecimals = computed(() => store.sysPointSize)
/** The decimals of prices and moneys. */
export const moneyDecimals = computed(() => store.sysMoneyPointSize)

/** Rounds to the decimals of amounts. Returns 0 if `figure` is no number. */
export const round = (figure: unknown): number => toFixedParseNumber(figure, amountDecimals.value)

/** Rounds to the decimals of prices and moneys. */
export const roundMoney = (figure: unknown): number => toFixedParseNumber(figure, moneyDecimals.value)

/** Returns how much of `whole` is missing; undefined if `whole` isn't set. */
export const lackOf = (whole: unknown, part: unknown): number | undefined =>
  whole == null ? undefined : round(readNumber(whole) - readNumber(part))

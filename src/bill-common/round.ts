import { readNumber, toFixedParseNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'

/** Rounds to the decimals that the server sets for amounts; what is no number is 0. */
export const round = (figure: unknown): number => toFixedParseNumber(figure, store.sysPointSize)

/** The same for prices and moneys, which may have decimals of their own. */
export const roundMoney = (figure: unknown): number => toFixedParseNumber(figure, store.sysMoneyPointSize)

/** What lacks of an amount; nothing where nobody has said how much it should be. */
export const lackOf = (whole: unknown, part: unknown): number | undefined =>
  whole == null ? undefined : round(readNumber(whole) - readNumber(part))

import { divide, dropNoise, toFixedParseNumber, unitFactor } from './numbers'

// What goods cost follows from the terms on which they are bought or sold, and from their amount.

/** Prices for one of a unit, and moneys for a whole line: both without tax and with it. */
export interface Figures {
  price: number
  taxPrice: number
  money: number
  moneyWithTax: number
}

type Unit = { value?: unknown } | null | undefined

/** What a line said when it arrived, or when a price or a money was last set. */
export interface Terms extends Figures {
  taxMoney: number
  /** The prices are for one of it, and keep all their decimals. */
  unit: Unit
  /** What the moneys are for, in that unit. Without it, and for any other amount, the prices hold. */
  amount: number | undefined
}

export interface TermRules {
  /** The decimals of prices, of moneys, and of moneys as they are sent. */
  decimals: { price: number; money: number; sent: number }
  /** Another unit keeps the money without tax; otherwise that follows from the one with tax. */
  keepsNet?: boolean
  /** The tax is the rate's share of the money without it, not the difference of both moneys. */
  taxesNet?: boolean
}

/** How much of the goods there is, in a line's unit. */
export interface Taken {
  unit: Unit
  /** With all its decimals, and as it is shown and sent. */
  exact: number
  shown: number
  rate: number
}

const isSame = (one: number | undefined, other: number) =>
  one !== undefined && dropNoise(one) === dropNoise(other)

/**
 * What an amount costs. In the unit of the terms it counts as it is shown; another unit is only another look at
 * the same goods, for the same money.
 */
export function costOf(
  terms: Terms,
  { unit, exact, shown, rate }: Taken,
  { decimals, keepsNet, taxesNet }: TermRules,
): Figures & { taxMoney: number } {
  const round = (money: number) => toFixedParseNumber(money, decimals.money)
  const factor = unitFactor(unit, terms.unit)
  const isAgreed = isSame(terms.amount, exact * factor)
  const count = factor === 1 ? shown : exact * factor
  const pay = (price: number, agreed: number) => (isAgreed ? agreed : round(price * count))

  const moneyWithTax = pay(terms.taxPrice, terms.moneyWithTax)
  const taxPrice = terms.taxPrice * factor
  // Unless more than rounding separates the two prices: then they have nothing to do with one another.
  const gap = Math.abs(terms.taxPrice / (1 + rate) - terms.price)
  const isTaxed = !terms.price || gap <= 1 / 10 ** decimals.price
  const followsGross = factor !== 1 && !keepsNet && taxPrice > 0 && isTaxed
  const money = followsGross ? round(moneyWithTax / (1 + rate)) : pay(terms.price, terms.money)
  const price = followsGross ? taxPrice / (1 + rate) : terms.price * factor
  const taxMoney =
    isAgreed && money === terms.money ? terms.taxMoney : round(taxesNet ? money * rate : moneyWithTax - money)
  return { price, taxPrice, money, moneyWithTax, taxMoney }
}

/** The terms as they are for another unit, in which something is about to be set. */
export function termsIn(unit: Unit, rate: number, terms: Terms, rules: TermRules): Terms {
  const factor = unitFactor(unit, terms.unit)
  if (factor === 1) return terms
  const { amount } = terms
  /** The price behind a money: the one that was shown may be rounded, and would make another money. */
  const exactly = (price: number, money: number) => {
    const asSent = (sum: number) => toFixedParseNumber(sum, rules.decimals.sent)
    return !amount || !money || asSent(price * amount) === asSent(money) ? price : money / amount
  }
  const exact = {
    price: exactly(terms.price, terms.money),
    taxPrice: exactly(terms.taxPrice, terms.moneyWithTax),
  }
  const held = amount === undefined ? undefined : amount / factor
  const taken = { unit, exact: held ?? 0, shown: 0, rate }
  return { ...costOf({ ...terms, ...exact }, taken, rules), unit, amount: held }
}

/**
 * The price that a line shows beside its money, now and when it is read again: the one that is known, as long as it
 * makes that money. `counted`: the amount that counts, where that isn't the one that is sent.
 */
export function shownPrice(
  price: number,
  money: number,
  amount: number,
  decimals: Pick<TermRules['decimals'], 'price' | 'sent'>,
  counted = amount,
): number {
  const rounded = toFixedParseNumber(price, decimals.price)
  const asSent = (sum: number) => toFixedParseNumber(sum, decimals.sent)
  if ([amount, counted].some((count) => asSent(rounded * count) === asSent(money))) return rounded
  return toFixedParseNumber(divide(money, amount) ?? rounded, decimals.price)
}

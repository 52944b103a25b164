import { divide, dropNoise, toFixedParseNumber, unitFactor } from './numbers'

// Computes what goods cost from their terms (prices, totals, tax) and their amount.

/** Unit prices and line totals, each without and with tax. */
export interface Figures {
  price: number
  taxPrice: number
  money: number
  moneyWithTax: number
}

type Unit = { value?: unknown } | null | undefined

/** A line's figures as they were loaded, or as they were when a price or total was last edited. */
export interface Terms extends Figures {
  taxMoney: number
  /** The unit that the prices refer to. Prices keep all their decimals. */
  unit: Unit
  /**
   * The amount that the totals belong to, in `unit`. For any other amount, or if
   * undefined, the prices decide.
   */
  amount: number | undefined
}

export interface TermRules {
  /** The decimals of prices, of totals, and of totals in requests. */
  decimals: { price: number; money: number; sent: number }
  /** Keeps the total without tax when the unit changes; otherwise it is computed from the total with tax. */
  keepsNet?: boolean
  /** Computes the tax from the total without tax, not as the difference of both totals. */
  taxesNet?: boolean
}

/** A line's amount of goods, in the line's unit. */
export interface Quantity {
  unit: Unit
  /** The unrounded amount; `shown` is the rounded one that is shown and sent. */
  exact: number
  shown: number
  rate: number
}

const isSame = (one: number | undefined, other: number) =>
  one !== undefined && dropNoise(one) === dropNoise(other)

/**
 * Computes what an amount costs. In the unit of the terms the rounded amount counts. Another unit shows the
 * same goods in other numbers, so the totals stay.
 */
export function costOf(
  terms: Terms,
  { unit, exact, shown, rate }: Quantity,
  { decimals, keepsNet, taxesNet }: TermRules,
): Figures & { taxMoney: number } {
  const round = (money: number) => toFixedParseNumber(money, decimals.money)
  const factor = unitFactor(unit, terms.unit)
  const isAgreed = isSame(terms.amount, exact * factor)
  const count = factor === 1 ? shown : exact * factor
  const pay = (price: number, agreed: number) => (isAgreed ? agreed : round(price * count))

  const moneyWithTax = pay(terms.taxPrice, terms.moneyWithTax)
  const taxPrice = terms.taxPrice * factor
  // Two prices that differ by more than rounding are independent, so neither is computed from the other.
  const gap = Math.abs(terms.taxPrice / (1 + rate) - terms.price)
  const isTaxed = !terms.price || gap <= 1 / 10 ** decimals.price
  const followsGross = factor !== 1 && !keepsNet && taxPrice > 0 && isTaxed
  const money = followsGross ? round(moneyWithTax / (1 + rate)) : pay(terms.price, terms.money)
  const price = followsGross ? taxPrice / (1 + rate) : terms.price * factor
  const taxMoney =
    isAgreed && money === terms.money ? terms.taxMoney : round(taxesNet ? money * rate : moneyWithTax - money)
  return { price, taxPrice, money, moneyWithTax, taxMoney }
}

/** Converts the terms to another unit, before a price or total is edited in it. */
export function termsIn(unit: Unit, rate: number, terms: Terms, rules: TermRules): Terms {
  const factor = unitFactor(unit, terms.unit)
  if (factor === 1) return terms
  const { amount } = terms
  /** Recovers the unrounded price from the total if the rounded price would give another total. */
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
 * Returns the price to show beside a total: the known price as long as it gives that total, else total /
 * amount. `counted` is the amount that the total was computed from, if another one is sent.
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

import { readExact, writeExact } from './exact'
import { divide, dropNoise, readNumber, toFixedParseNumber } from './numbers'
import { assignKnown } from './records'
import type { Figures } from './terms'

export type J4EditedField = 'amount' | keyof Figures

interface AssistAmount {
  assistUnit?: unknown
  assistUnitAmount?: unknown
}

export interface J4Line extends AssistAmount {
  unitDTO?: { value?: unknown } | null
  goodsDTO?: { hasAssistUnit?: unknown; assistUnitRatio?: unknown; countValue?: unknown } | null
  /** Holds the second amount; lines without this record hold it themselves. */
  additional?: AssistAmount | null
}

export interface J4CostLine {
  busUnitAmount?: unknown
  costPrice?: unknown
  costTaxPrice?: unknown
  /** A fraction: 0.13 is 13 %. */
  costTaxes?: unknown
  noTaxCostMoney?: unknown
  costMoneyWithTax?: unknown
  costTaxMoney?: unknown
}

/** How the server's parameters link a line's amount to its second amount (`assist…`), the count in a second unit. */
export interface AssistRules {
  follows: 'assistAmount' | 'amount' | undefined
  decimalsAllowed: boolean
}

/** After an edit of the amount or the second amount, updates the other one if the rules say so. */
export function followAssistAmount(
  row: J4Line,
  amountField: string,
  edited: 'amount' | 'assistAmount',
  rules: AssistRules,
  digits: number,
): void {
  const unit = readNumber(row.unitDTO?.value)
  const ratio = readNumber(row.goodsDTO?.assistUnitRatio)
  const assist = row.additional ?? row
  const round = (value: number) => toFixedParseNumber(value, digits)

  if (rules.follows === 'assistAmount' && edited === 'amount') {
    const found = divide(readExact(row, amountField) * unit, ratio)
    if (found === undefined) return
    // 2.1 / 0.3 gives slightly more than 7, which must not round up to 8.
    assist.assistUnitAmount = round(rules.decimalsAllowed ? found : Math.ceil(dropNoise(found)))
  }
  if (rules.follows === 'amount' && edited === 'assistAmount') {
    const found = divide(readNumber(assist.assistUnitAmount) * ratio, unit)
    // An amount that rounds to 0 in this unit becomes exactly 0.
    if (found !== undefined) writeExact(row, amountField, round(found) && found, round)
  }
}

export type Round = (value: unknown) => number

/** A line's rounded amount, and its tax rate as a fraction. */
interface Priced extends Pick<Figures, 'price' | 'taxPrice'> {
  amount: number
  rate: number
}

/** Computes the other figures from an edited one. At the amount 0 a total gives no price. */
export function afterEdit(field: J4EditedField, value: number, line: Priced, round: Round): Figures {
  const { amount, rate } = line
  const payAt = (price: number, taxPrice: number, count = amount): Figures => ({
    price,
    taxPrice,
    money: round(price * count),
    moneyWithTax: round(taxPrice * count),
  })
  const payFor = (money: number, moneyWithTax: number): Figures => ({
    money,
    moneyWithTax,
    price: amount ? money / amount : line.price,
    taxPrice: amount ? moneyWithTax / amount : line.taxPrice,
  })

  switch (field) {
    case 'amount':
      return payAt(line.price, line.taxPrice, value)
    case 'price':
      return payAt(value, round(value * (1 + rate)))
    case 'taxPrice':
      return payAt(round(value / (1 + rate)), value)
    case 'money':
      return payFor(value, dropNoise(value * (1 + rate)))
    case 'moneyWithTax':
      return payFor(round(value / (1 + rate)), value)
  }
}

export function calcMoney(field: J4EditedField, value: unknown, row: object, digits: number): void {
  const round: Round = (number) => toFixedParseNumber(number, digits)
  const line = row as Record<string, unknown>
  const edited = round(value)
  if (line.giftFlag || (field === 'money' && edited === 0)) {
    Object.assign(row, { money: 0, moneyWithTax: 0, taxMoney: 0 })
    return
  }
  const priced = {
    amount: readNumber(line.busUnitAmount),
    price: readNumber(line.price),
    taxPrice: readNumber(line.taxPrice),
    rate: readNumber(line.taxes),
  }
  const { price, taxPrice, money, moneyWithTax } = afterEdit(field, edited, priced, round)
  assignKnown(row, {
    price: round(price),
    taxPrice: round(taxPrice),
    money,
    // An empty field is still being typed in, so the total with tax stays until there is a number.
    moneyWithTax: value === '' ? undefined : moneyWithTax,
    taxMoney: round(round(moneyWithTax) - round(money)),
  })
}

/** Like `calcMoney`, but the tax is the rate's share of the net cost, and an edited amount is stored. */
export function calcCostMoney(field: J4EditedField, value: unknown, row: J4CostLine, digits: number): void {
  const round: Round = (number) => toFixedParseNumber(number, digits)
  const edited = round(value)
  const line = {
    amount: readNumber(row.busUnitAmount),
    price: readNumber(row.costPrice),
    taxPrice: readNumber(row.costTaxPrice),
    rate: readNumber(row.costTaxes),
  }
  const found = afterEdit(field, edited, line, round)
  if (field === 'moneyWithTax' && line.amount !== 0) {
    // The net cost follows from the price with tax, not from the total with tax.
    found.price = round(round(found.taxPrice) / (1 + line.rate))
    found.money = round(found.price * line.amount)
  }
  assignKnown(row, {
    busUnitAmount: field === 'amount' ? edited : undefined,
    noTaxCostMoney: found.money,
    costMoneyWithTax: found.moneyWithTax,
    costTaxMoney: round(found.money * line.rate),
    costPrice: round(found.price),
    costTaxPrice: round(found.taxPrice),
  })
}

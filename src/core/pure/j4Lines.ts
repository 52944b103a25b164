import { divide, dropNoise, readNumber, toFixedParseNumber } from './numbers'
import { assignKnown } from './records'

export type J4EditedField = 'amount' | 'price' | 'taxPrice' | 'money' | 'moneyWithTax'

interface AssistAmount {
  assistUnit?: unknown
  assistUnitAmount?: unknown
}

export interface J4Line extends AssistAmount {
  unitDTO?: { value?: unknown } | null
  goodsDTO?: { hasAssistUnit?: unknown; assistUnitRatio?: unknown; countValue?: unknown } | null
  /** Holds the assist amount of the lines that have such a record. */
  additional?: AssistAmount | null
}

export interface J4MoneyLine {
  busUnitAmount?: unknown
  giftFlag?: unknown
  price?: unknown
  taxPrice?: unknown
  /** The rate as a fraction. */
  taxes?: unknown
  money?: unknown
  moneyWithTax?: unknown
  taxMoney?: unknown
}

export interface J4CostLine {
  busUnitAmount?: unknown
  costPrice?: unknown
  costTaxPrice?: unknown
  /** The rate as a fraction. */
  costTaxes?: unknown
  noTaxCostMoney?: unknown
  costMoneyWithTax?: unknown
  costTaxMoney?: unknown
}

/** How the server's parameters set the assist unit, a second unit of count. */
export interface AssistRules {
  follows: 'assistAmount' | 'amount' | undefined
  decimalsAllowed: boolean
}

/** After an edit of the amount or the assist amount, the other one follows if the rules say so. */
export function followAssistAmount(
  row: J4Line,
  amountField: string,
  edited: 'amount' | 'assistAmount',
  rules: AssistRules,
  digits: number,
): void {
  const unit = readNumber(row.unitDTO?.value)
  const ratio = readNumber(row.goodsDTO?.assistUnitRatio)
  const amounts = row as Record<string, unknown>
  const assist = row.additional ?? row

  if (rules.follows === 'assistAmount' && edited === 'amount') {
    const found = divide(readNumber(amounts[amountField]) * unit, ratio)
    if (found === undefined) return
    // 2.1 / 0.3 is held as a little more than 7, and must not become 8.
    const allowed = rules.decimalsAllowed ? found : Math.ceil(dropNoise(found))
    assist.assistUnitAmount = toFixedParseNumber(allowed, digits)
  }
  if (rules.follows === 'amount' && edited === 'assistAmount') {
    const found = divide(readNumber(assist.assistUnitAmount) * ratio, unit)
    if (found !== undefined) amounts[amountField] = toFixedParseNumber(found, digits)
  }
}

interface Priced {
  amount: number
  price: number
  priceWithTax: number
  rate: number
}

interface Found {
  net: number
  gross: number
  /** Absent where the price stays as it is. */
  price?: number
  priceWithTax?: number
}

type Round = (value: unknown) => number

/** What an edited field makes of moneys and prices. At the amount 0 no price follows from a money. */
function afterEdit(field: J4EditedField, value: number, line: Priced, round: Round): Found {
  const { amount, rate } = line
  const fromPrices = (price: number, priceWithTax: number): Found => ({
    price,
    priceWithTax,
    net: round(price * amount),
    gross: round(priceWithTax * amount),
  })
  const fromMoneys = (net: number, gross: number): Found =>
    amount === 0
      ? { net, gross }
      : { net, gross, price: round(net / amount), priceWithTax: round(gross / amount) }

  switch (field) {
    case 'amount':
      return { net: round(line.price * value), gross: round(line.priceWithTax * value) }
    case 'price':
      return fromPrices(value, round(value * (1 + rate)))
    case 'taxPrice':
      return fromPrices(round(value / (1 + rate)), value)
    case 'money':
      return fromMoneys(value, dropNoise(value * (1 + rate)))
    case 'moneyWithTax':
      return fromMoneys(round(value / (1 + rate)), value)
  }
}

export function calcMoney(field: J4EditedField, value: unknown, row: J4MoneyLine, digits: number): void {
  const round: Round = (number) => toFixedParseNumber(number, digits)
  const edited = round(value)
  if (row.giftFlag || (field === 'money' && edited === 0)) {
    Object.assign(row, { money: 0, moneyWithTax: 0, taxMoney: 0 })
    return
  }
  const line = {
    amount: readNumber(row.busUnitAmount),
    price: readNumber(row.price),
    priceWithTax: readNumber(row.taxPrice),
    rate: readNumber(row.taxes),
  }
  const { net, gross, price, priceWithTax } = afterEdit(field, edited, line, round)
  assignKnown(row, {
    money: net,
    // While a field is empty it is being typed in; the money with tax waits for the number.
    moneyWithTax: value === '' ? undefined : gross,
    taxMoney: round(round(gross) - round(net)),
    price,
    taxPrice: priceWithTax,
  })
}

/** Like `calcMoney`, but the tax is the rate's share of the net cost, and a new amount is stored. */
export function calcCostMoney(field: J4EditedField, value: unknown, row: J4CostLine, digits: number): void {
  const round: Round = (number) => toFixedParseNumber(number, digits)
  const edited = round(value)
  const line = {
    amount: readNumber(row.busUnitAmount),
    price: readNumber(row.costPrice),
    priceWithTax: readNumber(row.costTaxPrice),
    rate: readNumber(row.costTaxes),
  }
  const found = afterEdit(field, edited, line, round)
  if (field === 'moneyWithTax' && found.priceWithTax !== undefined) {
    // The net cost is found through the price with tax, not through the money with tax.
    found.price = round(found.priceWithTax / (1 + line.rate))
    found.net = round(found.price * line.amount)
  }
  assignKnown(row, {
    busUnitAmount: field === 'amount' ? edited : undefined,
    noTaxCostMoney: found.net,
    costMoneyWithTax: found.gross,
    costTaxMoney: round(found.net * line.rate),
    costPrice: found.price,
    costTaxPrice: found.priceWithTax,
  })
}

import { divide, dropNoise, readNumber, toFixedParseNumber, unitFactor } from './numbers'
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

/** The line fields that hold these figures in a bill. The rate is a fraction. */
export interface J4MoneyFields {
  amount: string
  price: string
  taxPrice: string
  rate: string
  money: string
  moneyWithTax: string
  taxMoney: string
}

const passThroughFields: J4MoneyFields = {
  amount: 'busUnitAmount',
  price: 'price',
  taxPrice: 'taxPrice',
  rate: 'taxes',
  money: 'money',
  moneyWithTax: 'moneyWithTax',
  taxMoney: 'taxMoney',
}

export interface J4MoneyOptions {
  digits: () => number
  /** An edited amount is stored, rounded. */
  storeAmount?: boolean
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

/**
 * Keeps amount, prices and moneys of a bill's lines consistent, in place, each found from the figure
 * that was edited. A line whose fields have other names gives them.
 */
export function j4LineMoney(fields: J4MoneyFields, { digits, storeAmount }: J4MoneyOptions) {
  const round: Round = (number) => toFixedParseNumber(number, digits())
  const read = (row: object, role: keyof J4MoneyFields) =>
    readNumber((row as Record<string, unknown>)[fields[role]])

  function write(row: object, values: Partial<Record<keyof J4MoneyFields, unknown>>): void {
    for (const [role, value] of Object.entries(values)) {
      assignKnown(row, { [fields[role as keyof J4MoneyFields]]: value })
    }
  }

  const isGift = (row: object) => Boolean((row as { giftFlag?: unknown }).giftFlag)

  function edit(field: J4EditedField, value: unknown, row: object): void {
    const edited = round(value)
    if (isGift(row) || (field === 'money' && edited === 0)) {
      write(row, { money: 0, moneyWithTax: 0, taxMoney: 0 })
      return
    }
    const line = {
      amount: read(row, 'amount'),
      price: read(row, 'price'),
      priceWithTax: read(row, 'taxPrice'),
      rate: read(row, 'rate'),
    }
    const { net, gross, price, priceWithTax } = afterEdit(field, edited, line, round)
    write(row, {
      amount: storeAmount && field === 'amount' ? edited : undefined,
      money: net,
      // While a field is empty it is being typed in; the money with tax waits for the number.
      moneyWithTax: value === '' ? undefined : gross,
      taxMoney: round(round(gross) - round(net)),
      price,
      taxPrice: priceWithTax,
    })
  }

  return {
    edit,

    /** The money with tax stays. Where no price follows from it, the price with tax leads. */
    changeRate(row: object, rate: number): void {
      const gross = read(row, 'moneyWithTax')
      const amount = read(row, 'amount')
      const derived = isGift(row) ? undefined : divide(gross, amount)
      const price = round((derived ?? read(row, 'taxPrice')) / (1 + rate))
      write(row, { rate, price })
      if (derived === undefined) return
      const net = round(price * amount)
      write(row, { money: net, taxMoney: round(gross - net) })
    },

    /** The amount is converted and the money with tax stays; without an amount the prices are converted. */
    changeUnit(row: { unitDTO?: { value?: unknown } | null }, unit: { value?: unknown }): void {
      const factor = unitFactor(row.unitDTO, unit)
      const amount = round(read(row, 'amount') * factor)
      if (read(row, 'amount') > 0) write(row, { amount })
      if (amount > 0 && !isGift(row)) edit('moneyWithTax', read(row, 'moneyWithTax'), row)
      else {
        const taxPrice = round(read(row, 'taxPrice') / factor)
        write(row, { taxPrice, price: round(taxPrice / (1 + read(row, 'rate'))) })
        edit('taxPrice', taxPrice, row)
      }
      row.unitDTO = unit
    },
  }
}

export function calcMoney(field: J4EditedField, value: unknown, row: object, digits: number): void {
  j4LineMoney(passThroughFields, { digits: () => digits }).edit(field, value, row)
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

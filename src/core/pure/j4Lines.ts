import { forgetExact, readExact, rememberUnit, writeExact } from './exact'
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
export interface J4MoneyFields<Field extends string = string> {
  amount: Field
  price: Field
  taxPrice: Field
  rate: Field
  money: Field
  moneyWithTax: Field
  /** Absent where the server alone finds the tax. */
  taxMoney?: Field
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

export interface J4Decimals {
  /** Of prices and moneys. */
  money: number
  amount: number
}

export interface J4CalculatorOptions {
  /** Another unit leaves both moneys as they are, and the prices follow from them. */
  keepsMoneys?: boolean
  /** Another unit converts the prices, whatever the moneys say. */
  convertsPrices?: boolean
  /** An edited gift loses only its money without tax. */
  emptiesNetOnly?: boolean
  /** After an edit the tax is the rate's share of the money without it, not the difference of both moneys. */
  taxesNet?: boolean
  /** Gifts have these moneys too, such as what they cost. */
  countsGifts?: boolean
  /** Moneys follow from the amount as it is with their own decimals, not with those of amounts. */
  countsInMoneyDecimals?: boolean
  /**
   * The fields of what the goods cost. The money follows the amount, also of gifts; into another unit the
   * price follows the money.
   */
  cost?: { price: string; money: string }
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

/**
 * What an edited field makes of moneys and prices. A price that follows from a money isn't rounded yet;
 * at the amount 0 there is none.
 */
function afterEdit(field: J4EditedField, value: number, line: Priced, round: Round): Found {
  const { amount, rate } = line
  const fromPrices = (price: number, priceWithTax: number): Found => ({
    price,
    priceWithTax,
    net: round(price * amount),
    gross: round(priceWithTax * amount),
  })
  const fromMoneys = (net: number, gross: number): Found =>
    amount === 0 ? { net, gross } : { net, gross, price: net / amount, priceWithTax: gross / amount }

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

type MoneyRole = keyof J4MoneyFields

/**
 * Keeps amount, prices and moneys of a bill's lines consistent, in place, each found from the figure
 * that was edited.
 */
export function j4LineCalculator(
  fields: J4MoneyFields,
  decimals: () => J4Decimals,
  {
    keepsMoneys,
    convertsPrices,
    emptiesNetOnly,
    taxesNet,
    countsGifts,
    countsInMoneyDecimals,
    cost,
  }: J4CalculatorOptions = {},
) {
  const round: Round = (number) => toFixedParseNumber(number, decimals().money)
  const roundAmount: Round = (number) => toFixedParseNumber(number, decimals().amount)
  const read = (row: object, role: MoneyRole) => readExact(row, fields[role] ?? '')

  function write(row: object, values: Partial<Record<MoneyRole, number | undefined>>): void {
    for (const [role, value] of Object.entries(values)) {
      const field = fields[role as MoneyRole]
      if (field === undefined || value === undefined) continue
      forgetExact(row, field)
      Object.assign(row, { [field]: role === 'price' || role === 'taxPrice' ? round(value) : value })
    }
  }

  const isGift = (row: object) => !countsGifts && Boolean((row as { giftFlag?: unknown }).giftFlag)
  /** Of the moneys without and with it. */
  const taxOf = (net: number, gross: number, rate: number) => round(taxesNet ? net * rate : gross - net)

  return {
    round,
    roundAmount,

    /** `value` is what was typed. An amount may be another one than the line's, and isn't stored. */
    edit(field: J4EditedField, value: unknown, row: object): void {
      const isCount = field === 'amount'
      const edited = isCount && !countsInMoneyDecimals ? roundAmount(value) : round(value)
      if (isCount && cost) Object.assign(row, { [cost.money]: round(readExact(row, cost.price) * edited) })
      if (isGift(row) || (field === 'money' && edited === 0)) {
        write(row, emptiesNetOnly ? { money: 0 } : { money: 0, moneyWithTax: 0, taxMoney: 0 })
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
        money: net,
        // While a field is empty it is being typed in; the money with tax waits for the number.
        moneyWithTax: value === '' ? undefined : gross,
        taxMoney: taxOf(round(net), round(gross), line.rate),
        price,
        taxPrice: priceWithTax,
      })
    },

    /** The money with tax stays. Where no price follows from it, the price with tax leads. */
    changeRate(row: object, rate: number): void {
      const gross = read(row, 'moneyWithTax')
      const amount = read(row, 'amount')
      const derived = isGift(row) || !gross ? undefined : divide(gross, amount)
      const price = round((derived ?? read(row, 'taxPrice')) / (1 + rate))
      Object.assign(row, { [fields.rate]: rate })
      write(row, { price })
      if (derived === undefined) return
      const net = round(price * amount)
      write(row, { money: net, taxMoney: taxOf(net, gross, rate) })
    },

    /** Whether nothing would be left of the line's amount in another unit. */
    losesAmount(row: J4Line, unit: J4Line['unitDTO']): boolean {
      const amount = read(row, 'amount')
      return amount > 0 && roundAmount(amount * unitFactor(row.unitDTO, unit)) === 0
    },

    /**
     * The same goods for the same money with tax: amount and prices are converted, also on gifts. A unit
     * that is taken back brings its figures back, unless something was edited meanwhile.
     */
    changeUnit(row: J4Line, unit: J4Line['unitDTO']): void {
      const kept = [...Object.values(fields), ...Object.values(cost ?? {})]
      rememberUnit(row, kept, unit, () => {
        const factor = unitFactor(row.unitDTO, unit)
        const amount = read(row, 'amount') * factor
        if (cost) {
          const sum = readExact(row, cost.money)
          const price = sum && amount > 0 ? sum / amount : readExact(row, cost.price) / factor
          writeExact(row, cost.price, price, round)
        }
        const rate = 1 + read(row, 'rate')
        const gross = convertsPrices || isGift(row) || amount <= 0 ? 0 : read(row, 'moneyWithTax')
        if (amount > 0) writeExact(row, fields.amount, amount, roundAmount)
        if (gross) {
          const net = keepsMoneys ? read(row, 'money') : round(gross / rate)
          if (!keepsMoneys) write(row, { money: net, taxMoney: round(gross - net) })
          writeExact(row, fields.price, net / amount, round)
          writeExact(row, fields.taxPrice, gross / amount, round)
          return
        }
        const taxPrice = read(row, 'taxPrice') / factor
        const leads = !keepsMoneys && taxPrice > 0 && (amount <= 0 || isGift(row))
        writeExact(row, fields.price, leads ? round(taxPrice / rate) : read(row, 'price') / factor, round)
        writeExact(row, fields.taxPrice, taxPrice, round)
      })
      row.unitDTO = unit
    },
  }
}

export function calcMoney(field: J4EditedField, value: unknown, row: object, digits: number): void {
  j4LineCalculator(passThroughFields, () => ({ money: digits, amount: digits })).edit(field, value, row)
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
    found.price = round(round(found.priceWithTax) / (1 + line.rate))
    found.net = round(found.price * line.amount)
  }
  assignKnown(row, {
    busUnitAmount: field === 'amount' ? edited : undefined,
    noTaxCostMoney: found.net,
    costMoneyWithTax: found.gross,
    costTaxMoney: round(found.net * line.rate),
    costPrice: found.price && round(found.price),
    costTaxPrice: found.priceWithTax && round(found.priceWithTax),
  })
}

import { forgetExact, readExact, writeExact } from '@/core/pure/exact'
import {
  j4LineCalculator,
  type J4CalculatorOptions,
  type J4EditedField,
  type J4Line,
  type J4MoneyFields,
} from '@/core/pure/j4Lines'
import { divide, readNumber, toFixedParseNumber, unitFactor } from '@/core/pure/numbers'
import { sameRecord } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import type { LineUnit } from '../lines'
import { refuse } from '../refuse'

export interface MoneyLine extends J4Line {
  unitDTO?: LineUnit | null
  giftFlag?: boolean
}

export interface J4LineMoneyOptions<Line> extends J4CalculatorOptions {
  /** The decimals of prices and moneys: those of amounts, unless they have their own or keep all. */
  decimals?: 'amount' | 'money' | 'all'
  /** The decimals of prices that follow from the moneys of a line that arrives; the same without it. */
  derivedDecimals?: 'amount' | 'money'
  /** The decimals of all prices and moneys of a line that arrives; the same without it. */
  readDecimals?: 'money'
  /** Further amounts and prices that another unit converts: what was ordered, what the goods cost. */
  amounts?: readonly (keyof Line & string)[]
  prices?: readonly (keyof Line & string)[]
  cost?: { price: keyof Line & string; money: keyof Line & string }
  /** Goods that arrive without money keep their price; otherwise only gifts and lines without an amount do. */
  freeKeepsPrice?: boolean
  /** Runs after each change, with the amount that the moneys belong to. */
  after?(line: Line, amount: unknown): void
}

/** More decimals than any server sends, and fewer than rounding spoils. */
const ALL_DECIMALS = 9

/** Where the lines of shipments and sales hold what the other side pays for them. */
export const sentMoneyFields = {
  amount: 'busUnitOutAmount',
  price: 'price',
  taxPrice: 'taxPrice',
  rate: 'sendTaxes',
  money: 'sendMoney',
  moneyWithTax: 'sendMoneyWithTax',
  taxMoney: 'sendTaxMoney',
} as const

/**
 * The prices and moneys of a family's lines. Each follows from the figure that was edited, and from
 * nothing else: call an operation only when something has changed. `fields` names the line's own.
 */
export function j4LineMoney<Line extends MoneyLine>(
  fields: J4MoneyFields<keyof Line & string>,
  {
    decimals = 'amount',
    readDecimals,
    derivedDecimals = readDecimals,
    amounts = [],
    prices = [],
    freeKeepsPrice,
    after,
    ...rules
  }: J4LineMoneyOptions<Line> = {},
) {
  const digits = {
    amount: () => store.sysPointSize,
    money: () => store.sysMoneyPointSize,
    all: () => ALL_DECIMALS,
  }
  const { round, roundAmount, ...calculator } = j4LineCalculator(
    fields,
    () => ({ money: digits[decimals](), amount: store.sysPointSize }),
    rules,
  )
  const roundTo =
    (places: keyof typeof digits = decimals) =>
    (figure: unknown) =>
      toFixedParseNumber(figure, digits[places]())
  const [roundRead, roundDerived] = [roundTo(readDecimals), roundTo(derivedDecimals)]
  const shownAmount = (line: Line): unknown => line[fields.amount]
  const set = (line: Line, values: Partial<Record<string, unknown>>) => Object.assign(line, values)
  const pick = (line: Line, ...names: (string | undefined)[]) =>
    Object.fromEntries(Object.entries(line).filter(([name]) => names.includes(name)))

  /** Beside a line: moneys that no prices were rounded for, with the amount and the prices that they belong to. */
  const settled = Symbol('settled moneys')
  interface Settled {
    [settled]?: { amount: number; prices: object; moneys: object }
  }

  const pricesOf = (line: Line) =>
    pick(line, fields.price, fields.taxPrice, fields.rate, rules.cost?.price, 'giftFlag')

  /** The prices may be rounded, and would make other moneys of the same amount. */
  function settle(line: Line): void {
    const moneys = pick(line, fields.money, fields.moneyWithTax, fields.taxMoney, rules.cost?.money)
    const amount = roundAmount(shownAmount(line))
    Object.assign(line, { [settled]: { amount, prices: pricesOf(line), moneys } } satisfies Settled)
  }

  const followAssist = (line: Line) => void $qyJ4Calculation.changeAssistAmount(line, fields.amount, 'amount')

  /**
   * The moneys follow an amount: the line's, or a count that stands for it. The prices stay. An amount that
   * comes back brings its moneys back.
   */
  function followAmount(line: Line, amount: unknown = shownAmount(line)): void {
    const known = (line as Settled)[settled]
    const isBack = known?.amount === roundAmount(amount) && sameRecord(known.prices, pricesOf(line))
    if (isBack) Object.assign(line, known.moneys)
    else calculator.edit('amount', amount, line)
    after?.(line, amount)
  }

  /** After a price or a money was typed in the line. */
  function edit(line: Line, field: Exclude<J4EditedField, 'amount'>): void {
    forgetExact(line, fields[field])
    calculator.edit(field, line[fields[field]], line)
    settle(line)
    after?.(line, shownAmount(line))
  }

  function convert(line: Line, unit: LineUnit): void {
    const factor = unitFactor(line.unitDTO, unit)
    for (const field of amounts) {
      if (line[field]) writeExact(line, field, readExact(line, field) * factor, roundAmount)
    }
    for (const field of prices) {
      if (line[field]) writeExact(line, field, readExact(line, field) / factor, round)
    }
    calculator.changeUnit(line, unit)
    settle(line)
    after?.(line, shownAmount(line))
    if (readNumber(shownAmount(line)) > 0) followAssist(line)
  }

  return {
    round,
    followAmount,
    edit,
    /** For moneys that were changed elsewhere: they belong to the line's amount, whatever the prices say. */
    settle,
    /** The line's amount with all its decimals, to add to it. */
    amountOf: (line: Line): number => readExact(line, fields.amount),

    /** After an amount was typed in the line: the assist amount follows too. */
    changeAmount(line: Line): void {
      forgetExact(line, fields.amount)
      followAmount(line)
      followAssist(line)
    },

    /** After an amount in the second unit was typed: the line's own may follow, and its moneys with it. */
    changeAssist(line: Line): void {
      const before = shownAmount(line)
      $qyJ4Calculation.changeAssistAmount(line, fields.amount, 'assistAmount')
      if (shownAmount(line) !== before) followAmount(line)
    },

    /** Gives the line an amount that nobody types in it, such as a scanned one. */
    setAmount(line: Line, amount: unknown): void {
      writeExact(line, fields.amount, readNumber(amount), roundAmount)
      followAmount(line)
      followAssist(line)
    },

    changeRate(line: Line, rate: number): void {
      calculator.changeRate(line, rate)
      settle(line)
      after?.(line, shownAmount(line))
    },

    /** After the switch: a gift costs nothing, and keeps its prices for later. */
    changeGift(line: Line): void {
      if (!line.giftFlag) return edit(line, 'price')
      const { money, moneyWithTax, taxMoney } = fields
      set(line, { [money]: 0, [moneyWithTax]: 0, ...(taxMoney && { [taxMoney]: 0 }) })
      after?.(line, shownAmount(line))
    },

    /**
     * The same goods for the same money in another unit: amounts and prices are converted. Both stay
     * exact beside the line, so that a unit that is taken back restores it.
     */
    convert,

    /** The same for a unit that the user chooses. One in which nothing would be left is refused. */
    changeUnit(line: Line, unit: LineUnit): void {
      if (calculator.losesAmount(line, unit)) refuse('换算后数量为0,不能使用该单位!')
      convert(line, unit)
    },

    /** Completes a line as it arrives: its prices follow from its moneys, which are exact. */
    read(line: Line): void {
      const amount = readNumber(shownAmount(line))
      const priceOf = (role: 'price' | 'taxPrice', sum: unknown) => {
        const isFree = freeKeepsPrice && readNumber(sum) === 0
        const derived = line.giftFlag || isFree ? undefined : divide(readNumber(sum), amount)
        set(line, {
          [fields[role]]: derived === undefined ? roundRead(line[fields[role]]) : roundDerived(derived),
        })
      }
      priceOf('price', line[fields.money])
      priceOf('taxPrice', line[fields.moneyWithTax])
      const { cost } = rules
      if (cost) {
        const price = divide(readNumber(line[cost.money]), amount) ?? line[cost.price]
        set(line, { [cost.price]: roundRead(price), [cost.money]: roundRead(line[cost.money]) })
      }
      const { money, moneyWithTax, taxMoney } = fields
      set(line, { [fields.amount]: roundAmount(amount) })
      for (const field of [money, moneyWithTax, taxMoney])
        if (field) set(line, { [field]: roundRead(line[field]) })
      settle(line)
    },
  }
}

import { beside } from '@/core/pure/beside'
import { forgetExact, readExact, writeExact } from '@/core/pure/exact'
import { afterEdit, type J4Line } from '@/core/pure/j4Lines'
import { divide, dropNoise, readNumber, toFixedParseNumber, unitFactor } from '@/core/pure/numbers'
import { costOf, shownPrice, termsIn, type Figures, type TermRules, type Terms } from '@/core/pure/terms'
import { store } from '@/core/state/store'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import type { LineUnit } from '../lines'
import type { LineFigures } from '../figures'
import { refuse } from '../refuse'
import { completeAssist } from './assistAmount'
import { convertAmounts, convertPrices, refuseLost } from './otherUnit'

// Two things stand beside a line: its exact amount, and the terms on which it is bought or sold. All figures that
// it shows and sends follow from these, from its unit, and from whether it is a gift. So a unit that is taken back
// restores the line, and so does an amount.

export interface MoneyLine extends J4Line {
  unitDTO?: LineUnit | null
  giftFlag?: boolean
}

/** The line fields that hold these figures in a bill. The rate is a fraction. */
export interface J4MoneyFields<Field extends string = string> {
  amount: Field
  price: Field
  money: Field
  /** Absent in bills that know one price and one money. */
  taxPrice?: Field
  moneyWithTax?: Field
  rate?: Field
  /** Absent where the server alone finds the tax. */
  taxMoney?: Field
}

type Decimals = 'amount' | 'money' | 'all'

/** What differs between the families. */
export interface J4MoneyRules<Line extends MoneyLine> extends Omit<TermRules, 'decimals'> {
  /** The decimals of prices and moneys: those of amounts, unless they have their own or keep all. */
  decimals?: Decimals
  priceDecimals?: Decimals
  /** Amounts count with the decimals of moneys. */
  countsInMoneyDecimals?: boolean
  /** An amount that is emptied to be typed anew counts as 0 at once; otherwise the money with tax waits for it. */
  emptyIsZero?: boolean
  /** Gifts are paid too: it is what they cost. */
  paysGifts?: boolean
  /** A gift loses only its money without tax. */
  giftKeepsGross?: boolean
  /** Gifts arrive with the prices that their moneys say, not with their own. */
  pricesGifts?: boolean
  /** Goods that arrive without money keep their price; otherwise only gifts and lines without an amount do. */
  freeKeepsPrice?: boolean
  /** Further amounts, and prices for one of the line's unit: what was ordered, what the goods cost. */
  amounts?: readonly (keyof Line & string)[]
  prices?: readonly (keyof Line & string)[]
  /** The same goods from another side, which goes along: what they cost. */
  cost?: Pick<J4LineMoney<Line>, 'followAmount' | 'hold' | 'read'>
  /** Runs after each change, with the amount that the moneys belong to. */
  after?(line: Line, amount: number): void
}

export type J4LineMoney<Line extends MoneyLine> = ReturnType<typeof j4LineMoney<Line>>

/** More decimals than any server sends, and fewer than rounding spoils. */
const ALL_DECIMALS = 9

const digitsOf = (decimals: Decimals): number =>
  ({ amount: store.sysPointSize, money: store.sysMoneyPointSize, all: ALL_DECIMALS })[decimals]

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

/** What the line's figures were found for. */
interface Basis {
  terms: Terms
  /** Absent while the amount's field is empty: the money with tax has not followed it yet. */
  amount: number | undefined
  isGift: boolean
  rate: number
}

/**
 * The amount, prices and moneys of a family's lines. `fields` names the line's own. Call an operation only when
 * something has changed.
 */
export function j4LineMoney<Line extends MoneyLine>(
  fields: J4MoneyFields<keyof Line & string>,
  rules: J4MoneyRules<Line> = {},
) {
  type Field = keyof Line & string
  const { decimals = 'amount', priceDecimals = decimals, amounts = [], prices = [], cost, after } = rules
  const { amount: amountField, taxPrice = fields.price, moneyWithTax = fields.money } = fields

  const roundTo = (places: Decimals) => (figure: unknown) => toFixedParseNumber(figure, digitsOf(places))
  const [round, roundPrice, roundAmount] = [roundTo(decimals), roundTo(priceDecimals), roundTo('amount')]
  const termRules = (): TermRules => ({
    ...rules,
    decimals: {
      price: digitsOf(priceDecimals),
      money: digitsOf(decimals),
      // Moneys with all their decimals are rounded when they are sent.
      sent: digitsOf(decimals === 'all' ? 'amount' : decimals),
    },
  })

  const set = (line: Line, field: Field | undefined, figure: unknown) =>
    field && Object.assign(line, { [field]: figure })
  const rateOf = (line: Line) => (fields.rate ? readNumber(line[fields.rate]) : 0)
  const isGift = (line: Line) => Boolean(line.giftFlag && !rules.paysGifts)
  /** The amount that counts. Little is not nothing: what money decimals would lose counts as it is shown. */
  const shownOf = (line: Line, by: Field) =>
    (rules.countsInMoneyDecimals && roundTo('money')(line[by])) || roundAmount(line[by])

  const basis = beside<Basis>(fields.money, (line) => {
    const says = line as Line
    const figures = [fields.price, taxPrice, fields.money, moneyWithTax].map((field) => says[field])
    return [...figures, readNumber(says.unitDTO?.value)]
  })

  /** Whether the line's figures come from a money that was typed. */
  const paidFor = beside<boolean>('paidFor', (line) =>
    [fields.price, taxPrice, fields.money, moneyWithTax].map((field) => (line as Line)[field]),
  )

  /** What the line shows, as terms. `amount`: what its moneys are for, where that is known. */
  const termsFrom = (line: Line, amount?: number): Terms => ({
    price: readExact(line, fields.price),
    taxPrice: readExact(line, taxPrice),
    money: readNumber(line[fields.money]),
    moneyWithTax: readNumber(line[moneyWithTax]),
    taxMoney: fields.taxMoney ? readNumber(line[fields.taxMoney]) : 0,
    unit: line.unitDTO,
    amount,
  })

  const termsOf = (line: Line, amount?: number): Terms => basis.read(line)?.terms ?? termsFrom(line, amount)

  /** Writes what the terms make of the line's amount, or of the field of a count that stands for it. */
  function show(line: Line, terms: Terms, by: Field = amountField): void {
    const [exact, shown, rate] = [readExact(line, by), shownOf(line, by), rateOf(line)]
    const found = costOf(terms, { unit: line.unitDTO, exact, shown, rate }, termRules())
    const free = isGift(line)
    const isRounded = unitFactor(line.unitDTO, terms.unit) !== 1 || dropNoise(exact) !== shown
    const writePrice = (field: Field | undefined, price: number, money: number) => {
      if (!field) return
      const stays = !isRounded && readNumber(line[field]) === price
      // It may be being typed. Goods that were just picked can have prices with more decimals than are shown.
      if (stays && roundPrice(price) === price) return
      const { decimals: places } = termRules()
      const paid = () => shownPrice(price, money, roundAmount(line[by]), places, shown)
      set(line, field, stays || free || !money ? roundPrice(price) : paid())
    }

    writePrice(fields.price, found.price, found.money)
    writePrice(fields.taxPrice, found.taxPrice, found.moneyWithTax)
    set(line, fields.money, free ? 0 : found.money)
    // An empty field is being typed in.
    const waits = (line[by] === '' && !rules.emptyIsZero) || (free && rules.giftKeepsGross)
    if (!waits) set(line, fields.moneyWithTax, free ? 0 : found.moneyWithTax)
    if (!(free && rules.giftKeepsGross)) set(line, fields.taxMoney, free ? 0 : found.taxMoney)
    after?.(line, shown)
    basis.write(line, { terms, amount: line[by] === '' ? undefined : exact, isGift: free, rate })
  }

  const followAssist = (line: Line, by: Field = amountField) =>
    void $qyJ4Calculation.changeAssistAmount(line, by, 'amount')

  /** The moneys follow the line's amount, or the field of a count that stands for it. The prices stay. */
  function followAmount(line: Line, by: Field = amountField): void {
    const rate = rateOf(line)
    const known = basis.read(line)
    const isCurrent =
      known?.amount === readExact(line, by) && known.isGift === isGift(line) && known.rate === rate
    if (!isCurrent) show(line, termsIn(line.unitDTO, rate, termsOf(line), termRules()), by)
    cost?.followAmount(line, by)
  }

  function setAmount(line: Line, amount: unknown): void {
    const exact = readNumber(amount)
    // Nothing is taken away by counting something.
    const isLost = exact > 0 && roundAmount(exact) === 0 && readNumber(line[amountField]) > 0
    if (isLost) refuse('换算后数量为0,不能录入!')
    writeExact(line, amountField, exact, roundAmount)
    followAmount(line)
    followAssist(line)
  }

  /** The moneys stay with another unit, unless they are only for the rounded amount that is shown. */
  function termsToConvert(line: Line, amount: number): Terms {
    const known = basis.read(line)
    // Moneys that have not followed the amount are the server's, and for all that there is now.
    if (known?.amount !== amount) return termsFrom(line, amount)
    const { terms } = known
    const isWhole = readNumber(line[amountField]) === amount
    if (!isWhole || unitFactor(line.unitDTO, terms.unit) !== 1) return { ...terms }
    return { ...termsFrom(line, amount), price: terms.price, taxPrice: terms.taxPrice }
  }

  /** Before the unit changes. The function that it gives shows the same goods in the new one. */
  function hold(line: Line, unit: LineUnit): () => void {
    const amount = readExact(line, amountField)
    const terms = termsToConvert(line, amount)
    // Where nobody knows how much a unit holds, it is only another name.
    if (!readNumber(unit.value) || !readNumber(line.unitDTO?.value)) terms.unit = unit
    const showCost = cost?.hold(line, unit)
    return () => {
      show(line, terms)
      showCost?.()
    }
  }

  function convert(line: Line, unit: LineUnit): void {
    const showAgain = hold(line, unit)
    convertAmounts(line, unit, [amountField, ...amounts])
    convertPrices(line, unit, prices, roundPrice)
    line.unitDTO = unit
    showAgain()
    if (readNumber(line[amountField]) > 0) completeAssist(line, amountField)
  }

  /** After a price or a money was typed in the line. */
  function edit(line: Line, figure: keyof Figures): void {
    const field = { ...fields, taxPrice, moneyWithTax }[figure]
    const typed = line[field]
    const [exact, amount, rate] = [readExact(line, amountField), shownOf(line, amountField), rateOf(line)]
    const isPrice = figure === 'price' || figure === 'taxPrice'
    const value = isPrice ? roundPrice(typed) : round(typed)
    const held = termsFrom(line, exact)
    if (isGift(line)) {
      show(line, { ...held, [figure]: value })
    } else {
      const isGiven = figure === 'money' && value === 0
      const priced = { ...held, amount, rate }
      const found = isGiven ? { ...held, money: 0, moneyWithTax: 0 } : afterEdit(figure, value, priced, round)
      const tax = rules.taxesNet ? found.money * rate : round(found.moneyWithTax) - found.money
      show(line, {
        ...{ unit: line.unitDTO, amount: isPrice ? amount : exact, taxMoney: round(tax) },
        ...{ price: roundPrice(found.price), taxPrice: roundPrice(found.taxPrice) },
        ...{ money: found.money, moneyWithTax: round(found.moneyWithTax) },
      })
    }
    if (typed === '') set(line, field, typed)
    paidFor.write(line, !isPrice)
  }

  /** After an amount was typed in the line, or a count: the assist amount follows too. */
  function changeAmount(line: Line, by: Field = amountField): void {
    forgetExact(line, by)
    followAmount(line, by)
    followAssist(line, by)
  }

  const isField = (field: Field | undefined): field is Field => field !== undefined

  return {
    round,
    hold,
    followAmount,
    setAmount,
    edit,
    changeAmount,

    /** For the family: which figures of a line belong together. */
    figures: {
      amounts: [amountField],
      terms: [fields.price, taxPrice, fields.rate, fields.money, moneyWithTax, fields.taxMoney].filter(
        isField,
      ),
      follow: (line: Line) => changeAmount(line),
      isPaidFor: (line) => paidFor.read(line) === true,
    } satisfies LineFigures<Field> as LineFigures,

    /** The line's amount with all its decimals, to add to it. */
    amountOf: (line: Line): number => readExact(line, amountField),

    /** After an amount in the second unit was typed: the line's own may follow, and its moneys with it. */
    changeAssist(line: Line): void {
      const before = line[amountField]
      $qyJ4Calculation.changeAssistAmount(line, amountField, 'assistAmount')
      if (line[amountField] !== before) followAmount(line)
    },

    /** The money with tax stays. Where no price follows from it, the price with tax leads. */
    changeRate(line: Line, rate: number, by: Field = amountField): void {
      if (rate === rateOf(line)) return
      const terms = termsOf(line)
      const factor = unitFactor(line.unitDTO, terms.unit)
      const exact = readExact(line, by) * factor
      const amount = factor === 1 ? shownOf(line, by) : exact
      const gross = readNumber(line[moneyWithTax])
      const derived = isGift(line) || !gross ? undefined : divide(gross, amount)
      const price = roundPrice((derived ?? terms.taxPrice) / (1 + rate))
      const money = derived === undefined ? readNumber(line[fields.money]) : round(price * amount)
      const taxMoney = round(rules.taxesNet ? money * rate : gross - money)
      // The money may be for all of the goods, though the amount that is shown is rounded.
      const paidFor = terms.amount === exact ? exact : amount
      set(line, fields.rate, rate)
      show(line, { ...terms, price, money, moneyWithTax: gross, taxMoney, amount: paidFor }, by)
    },

    /** After the switch: a gift costs nothing, and keeps its prices for later. */
    changeGift(line: Line): void {
      if (line.giftFlag) show(line, termsOf(line))
      else edit(line, 'price')
    },

    /** The same goods for the same money in another unit: amounts and prices are converted. */
    convert,

    /** The same for a unit that the user chooses. One in which nothing would be left is refused. */
    changeUnit(line: Line, unit: LineUnit): void {
      refuseLost(line, unit, amountField)
      convert(line, unit)
    },

    /** Completes a line as it arrives: its prices follow from its moneys, where it has any. */
    read(line: Line): void {
      cost?.read(line)
      const exact = readNumber(line[amountField])
      writeExact(line, amountField, exact, roundAmount)
      const amount = shownOf(line, amountField)
      const isFree = rules.freeKeepsPrice && round(line[fields.money]) === 0
      const keepsPrices = isFree || amount === 0 || (isGift(line) && !rules.pricesGifts)
      const priceOf = (price: unknown, sum: unknown) =>
        keepsPrices
          ? roundPrice(price)
          : shownPrice(readNumber(price), round(sum), roundAmount(exact), termRules().decimals, amount)

      set(line, fields.price, priceOf(line[fields.price], line[fields.money]))
      set(line, fields.taxPrice, priceOf(line[taxPrice], line[moneyWithTax]))
      for (const field of [fields.money, fields.moneyWithTax, fields.taxMoney]) {
        if (field) set(line, field, round(line[field]))
      }
      const terms = termsFrom(line, exact)
      basis.write(line, { terms, amount: exact, isGift: isGift(line), rate: rateOf(line) })
    },
  }
}

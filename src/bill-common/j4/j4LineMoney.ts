import { beside } from '@/core/pure/beside'
import { forgetExact, readExact, writeExact } from '@/core/pure/exact'
import { afterEdit, type J4Line } from '@/core/pure/j4Lines'
import { divide, dropNoise, readNumber, toFixedParseNumber, unitFactor } from '@/core/pure/numbers'
import {
  costOf,
  shownPrice,
  termsIn,
  type Figures,
  type Taken,
  type TermRules,
  type Terms,
} from '@/core/pure/terms'
import { sameRecord } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import type { LineUnit } from '../lines'
import type { LineFigures } from '../versions/figures'
import { refuse } from '../refuse'
import { completeAssist } from './assistAmount'
import { convertAmounts, convertPrices, refuseLost } from './otherUnit'

// Two things stand beside a line: its exact amount, and the terms on which it is bought or sold. All figures that
// it shows and sends follow from these, from its unit, and from whether it is a gift. So a unit that is taken back
// restores the line, and so does an amount.
//
// Each operation finds the terms that hold from now on, and `show` writes what they make of the line's amount.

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

const isPrice = (figure: keyof Figures) => figure === 'price' || figure === 'taxPrice'

/** What there is of the goods, as far as the moneys depend on it. */
interface Goods extends Taken {
  isGift: boolean
  /** The amount's field is empty: a number is about to be typed. */
  isEmptied: boolean
}

/** What a line's figures were found for. */
interface Basis {
  terms: Terms
  goods: Goods
  /** A money was typed. It is for what there was then. */
  isPaidFor?: boolean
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
  const { decimals = 'amount', priceDecimals = decimals, cost } = rules
  const { amount: amountField, taxPrice = fields.price, moneyWithTax = fields.money } = fields
  /** The field of each price and money; lines with one price and one money hold both kinds in it. */
  const fieldOf = { ...fields, taxPrice, moneyWithTax }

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

  const basis = beside<Basis>(fields.money, (line) => {
    const says = line as Line
    const figures = [fields.price, taxPrice, fields.money, moneyWithTax].map((field) => says[field])
    return [...figures, readNumber(says.unitDTO?.value)]
  })

  const set = (line: Line, field: Field | undefined, figure: unknown) =>
    field && Object.assign(line, { [field]: figure })

  /** The amount that counts. One that money decimals would round to 0 counts with its own. */
  const shownAmount = (line: Line, by: Field) =>
    (rules.countsInMoneyDecimals && roundTo('money')(line[by])) || roundAmount(line[by])

  /** `by`: the field of a count that stands for the line's amount. */
  const goodsOf = (line: Line, by: Field = amountField): Goods => ({
    unit: line.unitDTO,
    exact: readExact(line, by),
    shown: shownAmount(line, by),
    rate: fields.rate ? readNumber(line[fields.rate]) : 0,
    isGift: Boolean(line.giftFlag && !rules.paysGifts),
    isEmptied: line[by] === '',
  })

  /** What the line shows, as terms. `amount`: what its moneys are for, where that is known. */
  const shownTerms = (line: Line, amount?: number): Terms => ({
    price: readExact(line, fields.price),
    taxPrice: readExact(line, taxPrice),
    money: readNumber(line[fields.money]),
    moneyWithTax: readNumber(line[moneyWithTax]),
    taxMoney: fields.taxMoney ? readNumber(line[fields.taxMoney]) : 0,
    unit: line.unitDTO,
    amount,
  })

  const termsOf = (line: Line): Terms => basis.read(line)?.terms ?? shownTerms(line)

  /** Writes what the terms make of the line's amount, or of the count that stands for it. */
  function show(line: Line, terms: Terms, by?: Field, isPaidFor?: boolean): void {
    const goods = goodsOf(line, by)
    const found = costOf(terms, goods, termRules())
    const isExact = unitFactor(goods.unit, terms.unit) === 1 && dropNoise(goods.exact) === goods.shown
    showPrice(line, fields.price, found.price, found.money, goods, isExact)
    showPrice(line, fields.taxPrice, found.taxPrice, found.moneyWithTax, goods, isExact)
    showMoneys(line, found, goods)
    rules.after?.(line, goods.shown)
    basis.write(line, { terms, goods, isPaidFor })
  }

  /** The price that the line has stays. Beside an amount that was rounded, it is the one that the money says. */
  function showPrice(
    line: Line,
    field: Field | undefined,
    price: number,
    money: number,
    goods: Goods,
    isExact: boolean,
  ): void {
    if (!field) return
    const held = readNumber(line[field])
    const stays = (isExact && held === price) || goods.isGift || !money
    const shown = stays
      ? roundPrice(price)
      : shownPrice(price, money, roundAmount(goods.exact), termRules().decimals, goods.shown)
    // What is being typed stays the text that it is.
    if (held !== shown) set(line, field, shown)
  }

  function showMoneys(line: Line, found: ReturnType<typeof costOf>, { isGift, isEmptied }: Goods): void {
    const paid = (money: number) => (isGift ? 0 : money)
    set(line, fields.money, paid(found.money))
    if (isGift && rules.giftKeepsGross) return
    if (!isEmptied || rules.emptyIsZero) set(line, fields.moneyWithTax, paid(found.moneyWithTax))
    set(line, fields.taxMoney, paid(found.taxMoney))
  }

  const followAssist = (line: Line, by: Field = amountField) =>
    void $qyJ4Calculation.changeAssistAmount(line, by, 'amount')

  /** The moneys follow the line's amount, or the field of a count that stands for it. The prices stay. */
  function followAmount(line: Line, by?: Field): void {
    const goods = goodsOf(line, by)
    if (!sameRecord(basis.read(line)?.goods, goods)) {
      show(line, termsIn(line.unitDTO, goods.rate, termsOf(line), termRules()), by)
    }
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
  function termsToConvert(line: Line): Terms {
    const known = basis.read(line)
    const { exact, unit } = goodsOf(line)
    // Moneys that have not followed the amount are the server's, and for all that there is now.
    if (known?.goods.exact !== exact) return shownTerms(line, exact)
    const { terms } = known
    const isWhole = readNumber(line[amountField]) === exact
    if (!isWhole || unitFactor(unit, terms.unit) !== 1) return { ...terms }
    return { ...shownTerms(line, exact), price: terms.price, taxPrice: terms.taxPrice }
  }

  /** Before the unit changes. The function that it gives shows the same goods in the new one. */
  function hold(line: Line, unit: LineUnit): () => void {
    const terms = termsToConvert(line)
    // Where nobody knows how much a unit holds, it is only another name.
    if (!readNumber(unit.value) || !readNumber(line.unitDTO?.value)) terms.unit = unit
    const showCost = cost?.hold(line, unit)
    return () => {
      show(line, terms)
      showCost?.()
    }
  }

  /** The same goods for the same money in another unit: amounts and prices are converted. */
  function convert(line: Line, unit: LineUnit): void {
    const showAgain = hold(line, unit)
    convertAmounts(line, unit, [amountField, ...(rules.amounts ?? [])])
    convertPrices(line, unit, rules.prices ?? [], roundPrice)
    line.unitDTO = unit
    showAgain()
    if (readNumber(line[amountField]) > 0) completeAssist(line, amountField)
  }

  /** The terms after a price or a money was typed. */
  function termsWith(
    figure: keyof Figures,
    value: number,
    held: Terms,
    { shown, exact, rate }: Goods,
  ): Terms {
    const found =
      figure === 'money' && value === 0
        ? // The goods are free from now on, and keep their prices.
          { ...held, money: 0, moneyWithTax: 0 }
        : afterEdit(figure, value, { ...held, amount: shown, rate }, round)
    const gross = round(found.moneyWithTax)
    return {
      unit: held.unit,
      amount: isPrice(figure) ? shown : exact,
      price: roundPrice(found.price),
      taxPrice: roundPrice(found.taxPrice),
      money: found.money,
      moneyWithTax: gross,
      taxMoney: round(rules.taxesNet ? found.money * rate : gross - found.money),
    }
  }

  /** After a price or a money was typed in the line. */
  function edit(line: Line, figure: keyof Figures): void {
    const typed = line[fieldOf[figure]]
    const value = isPrice(figure) ? roundPrice(typed) : round(typed)
    const goods = goodsOf(line)
    const held = shownTerms(line, goods.exact)
    const terms = goods.isGift ? { ...held, [figure]: value } : termsWith(figure, value, held, goods)
    show(line, terms, amountField, !isPrice(figure))
    // A field that was emptied stays so until a number is typed.
    if (typed === '') set(line, fieldOf[figure], typed)
  }

  /** The money with tax stays. Where no price follows from it, the price with tax leads. */
  function termsAtRate(line: Line, rate: number, { unit, exact, shown, isGift }: Goods): Terms {
    const terms = termsOf(line)
    const factor = unitFactor(unit, terms.unit)
    const all = exact * factor
    const amount = factor === 1 ? shown : all
    const gross = readNumber(line[moneyWithTax])
    const paid = isGift || !gross ? undefined : divide(gross, amount)
    const price = roundPrice((paid ?? terms.taxPrice) / (1 + rate))
    const money = paid === undefined ? readNumber(line[fields.money]) : round(price * amount)
    return {
      ...terms,
      price,
      money,
      moneyWithTax: gross,
      taxMoney: round(rules.taxesNet ? money * rate : gross - money),
      // The money may be for all of the goods, though the amount that is shown is rounded.
      amount: terms.amount === all ? all : amount,
    }
  }

  /** After an amount was typed in the line, or a count: the assist amount follows too. */
  function changeAmount(line: Line, by: Field = amountField): void {
    forgetExact(line, by)
    followAmount(line, by)
    followAssist(line, by)
  }

  const { amount: _amount, ...termFields } = fieldOf

  return {
    round,
    hold,
    followAmount,
    setAmount,
    changeAmount,
    edit,
    convert,

    /** For the family: which figures of a line belong together. */
    figures: {
      amounts: [amountField],
      terms: Object.values(termFields).filter((field) => field !== undefined),
      follow: (line: Line) => changeAmount(line),
      isPaidFor: (line) => basis.read(line)?.isPaidFor === true,
    } satisfies LineFigures<Field> as LineFigures,

    /** The line's amount with all its decimals, to add to it. */
    amountOf: (line: Line): number => readExact(line, amountField),

    /** After an amount in the second unit was typed: the line's own may follow, and its moneys with it. */
    changeAssist(line: Line): void {
      const before = line[amountField]
      $qyJ4Calculation.changeAssistAmount(line, amountField, 'assistAmount')
      if (line[amountField] !== before) followAmount(line)
    },

    /** For a rate that the user chooses. */
    changeRate(line: Line, rate: number, by?: Field): void {
      const goods = goodsOf(line, by)
      if (rate === goods.rate) return
      const terms = termsAtRate(line, rate, goods)
      set(line, fields.rate, rate)
      show(line, terms, by)
    },

    /** After the switch: a gift costs nothing, and keeps its prices for later. */
    changeGift(line: Line): void {
      if (line.giftFlag) show(line, termsOf(line))
      else edit(line, 'price')
    },

    /** Converts to a unit that the user chooses. One in which nothing would be left is refused. */
    changeUnit(line: Line, unit: LineUnit): void {
      refuseLost(line, unit, amountField)
      convert(line, unit)
    },

    /** Completes a line as it arrives: its prices follow from its moneys, where it has any. */
    read(line: Line): void {
      cost?.read(line)
      const exact = readNumber(line[amountField])
      writeExact(line, amountField, exact, roundAmount)
      const goods = goodsOf(line)
      const isFree = rules.freeKeepsPrice && round(line[fields.money]) === 0
      const keepsPrices = isFree || goods.shown === 0 || (goods.isGift && !rules.pricesGifts)
      const priceOf = (price: unknown, sum: unknown) =>
        keepsPrices
          ? roundPrice(price)
          : shownPrice(readNumber(price), round(sum), roundAmount(exact), termRules().decimals, goods.shown)

      set(line, fields.price, priceOf(line[fields.price], line[fields.money]))
      set(line, fields.taxPrice, priceOf(line[taxPrice], line[moneyWithTax]))
      for (const field of [fields.money, fields.moneyWithTax, fields.taxMoney]) {
        if (field) set(line, field, round(line[field]))
      }
      basis.write(line, { terms: shownTerms(line, exact), goods })
    },
  }
}

import { hiddenValue } from '@/core/pure/hiddenValue'
import { forgetExact, readExact, writeExact } from '@/core/pure/exact'
import { afterEdit, type J4Line } from '@/core/pure/j4Lines'
import { divide, dropNoise, readNumber, toFixedParseNumber, unitFactor } from '@/core/pure/numbers'
import {
  costOf,
  shownPrice,
  termsIn,
  type Figures,
  type Quantity,
  type TermRules,
  type Terms,
} from '@/core/pure/terms'
import { sameRecord } from '@/core/pure/records'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import type { LineUnit } from '../../lines'
import type { LineFigures } from '../../versions/figures'
import { refuse } from '../../refuse'
import { amountDecimals, moneyDecimals } from '../../round'
import { completeAssist } from './assistAmount'
import { convertAmounts, convertPrices, refuseLost } from './otherUnit'

// Two records are kept beside a line: its exact amount, and the terms (prices and moneys) on which it is
// bought or sold. All figures of the line follow from these, from its unit, and from whether it is a gift.
// Therefore the line is restored when the user goes back to the former unit or amount.
//
// Each operation works out the new terms, and `show` writes the figures that they give for the line's amount.

export interface MoneyLine extends J4Line {
  unitDTO?: LineUnit | null
  giftFlag?: boolean
}

/** The names of a line's fields for these figures. The rate is a fraction. */
export interface J4MoneyFields<Field extends string = string> {
  amount: Field
  price: Field
  money: Field
  /** Absent in bills with only one price and one money. */
  taxPrice?: Field
  moneyWithTax?: Field
  rate?: Field
  /** Absent where only the server works out the tax. */
  taxMoney?: Field
}

type Decimals = 'amount' | 'money' | 'all'

/** Rules that differ between the families. */
export interface J4MoneyRules<Line extends MoneyLine> extends Omit<TermRules, 'decimals'> {
  /** The decimals of moneys and prices; by default those of amounts. `priceDecimals` is for prices that differ. */
  decimals?: Decimals
  priceDecimals?: Decimals
  /** Prices that don't change keep all their decimals. Without this rule they are rounded. */
  keepsPrices?: boolean
  /** Amounts are rounded to the decimals of moneys before they are multiplied. */
  countsInMoneyDecimals?: boolean
  /** An emptied amount sets the money with tax to 0 at once; otherwise that money waits for the next number. */
  emptyIsZero?: boolean
  /** Gifts get moneys like other goods: these fields hold what the goods cost. */
  paysGifts?: boolean
  /** A gift keeps its money with tax, and loses only the one without. */
  giftKeepsGross?: boolean
  /** Prices of arriving gifts follow from their moneys; otherwise they stay as sent. */
  pricesGifts?: boolean
  /** Goods that arrive without money keep their price; otherwise only gifts and lines without an amount do. */
  freeKeepsPrice?: boolean
  /** Further amounts (what was ordered) and prices per unit (what the goods cost) that a change of unit converts. */
  amounts?: readonly (keyof Line & string)[]
  prices?: readonly (keyof Line & string)[]
  /** The moneys for the cost of the same goods, which are updated together with these. */
  cost?: Pick<J4LineMoney<Line>, 'followAmount' | 'hold' | 'read'>
  /** Runs after each change. `amount` is the one that the moneys were worked out for. */
  after?(line: Line, amount: number): void
}

export type J4LineMoney<Line extends MoneyLine> = ReturnType<typeof j4LineMoney<Line>>

/** More decimals than any server sends, but few enough for exact rounding. */
const ALL_DECIMALS = 9

function digitsOf(decimals: Decimals): number {
  if (decimals === 'all') return ALL_DECIMALS
  return (decimals === 'money' ? moneyDecimals : amountDecimals).value
}

/** The fields for what the receiving side pays, in the lines of shipments and sales. */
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

/** The goods of a line, as far as its moneys depend on them. */
interface Goods extends Quantity {
  isGift: boolean
  /** The amount's field is empty: the user is about to type a number. */
  isEmptied: boolean
}

/** The terms and goods that a line's figures were worked out from. */
interface Basis {
  terms: Terms
  goods: Goods
  /** The figure that the user has typed. A money was typed for the goods that the line had at that time. */
  typed?: keyof Figures
}

/**
 * Works out amount, prices and moneys of a family's lines. `fields` names the lines' fields. Call an
 * operation only when something has changed.
 */
export function j4LineMoney<Line extends MoneyLine>(
  fields: J4MoneyFields<keyof Line & string>,
  rules: J4MoneyRules<Line> = {},
) {
  type Field = keyof Line & string
  const { decimals = 'amount', priceDecimals = decimals, cost } = rules
  const { amount: amountField, taxPrice = fields.price, moneyWithTax = fields.money } = fields
  /** The field of each price and money. Lines with one price and one money use these with and without tax. */
  const fieldOf = { ...fields, taxPrice, moneyWithTax }

  const roundTo = (places: Decimals) => (figure: unknown) => toFixedParseNumber(figure, digitsOf(places))
  const [round, roundPrice, roundAmount] = [roundTo(decimals), roundTo(priceDecimals), roundTo('amount')]
  const termDecimals = (): TermRules['decimals'] => ({
    price: digitsOf(priceDecimals),
    money: digitsOf(decimals),
    // Moneys that keep all decimals are rounded when they are sent.
    sent: digitsOf(decimals === 'all' ? 'amount' : decimals),
  })
  const termRules = (): TermRules => ({ ...rules, decimals: termDecimals() })

  const basis = hiddenValue<Basis>(fields.money, (line) => {
    const says = line as Line
    const figures = [fields.price, taxPrice, fields.money, moneyWithTax].map((field) => says[field])
    return [...figures, readNumber(says.unitDTO?.value)]
  })

  const set = (line: Line, field: Field | undefined, figure: unknown) =>
    field && Object.assign(line, { [field]: figure })

  /** Returns the amount to calculate with. It keeps its own decimals if those of moneys would round it to 0. */
  const shownAmount = (line: Line, by: Field) =>
    (rules.countsInMoneyDecimals && roundTo('money')(line[by])) || roundAmount(line[by])

  /** `by`: the field that holds the amount, such as that of a scanner's count. */
  const goodsOf = (line: Line, by: Field = amountField): Goods => ({
    unit: line.unitDTO,
    exact: readExact(line, by),
    shown: shownAmount(line, by),
    rate: fields.rate ? readNumber(line[fields.rate]) : 0,
    isGift: Boolean(line.giftFlag && !rules.paysGifts),
    isEmptied: line[by] === '',
  })

  /** Returns the line's figures as terms. `amount`: the amount that its moneys are for, if known. */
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

  /** Returns the price that the user has typed. It outlives a change of the amount, as a typed money doesn't. */
  function typedPrice(line: Line): keyof Figures | undefined {
    const typed = basis.read(line)?.typed
    return typed && isPrice(typed) ? typed : undefined
  }

  /** Writes the figures that the terms give for the line's amount, or for the count in the field `by`. */
  function show(line: Line, terms: Terms, by?: Field, typed = typedPrice(line)): void {
    const goods = goodsOf(line, by)
    const found = costOf(terms, goods, termRules())
    const isExact = unitFactor(goods.unit, terms.unit) === 1 && dropNoise(goods.exact) === goods.shown
    showPrice(line, fields.price, found.price, found.money, goods, isExact)
    showPrice(line, fields.taxPrice, found.taxPrice, found.moneyWithTax, goods, isExact)
    showMoneys(line, found, goods)
    rules.after?.(line, goods.shown)
    basis.write(line, { terms, goods, typed })
  }

  /** Writes a price. Beside a rounded amount, the price shown is the one that follows from the money. */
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
    const isSame = isExact && held === price
    if (isSame && rules.keepsPrices) return
    const stays = isSame || goods.isGift || !money
    const shown = stays
      ? roundPrice(price)
      : shownPrice(price, money, roundAmount(goods.exact), termDecimals(), goods.shown)
    // Text that the user is typing isn't replaced by the equal number.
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

  /** Updates the moneys after a change of the line's amount, or of the count in the field `by`. The prices stay. */
  function followAmount(line: Line, by?: Field): void {
    const goods = goodsOf(line, by)
    if (!sameRecord(basis.read(line)?.goods, goods)) {
      show(line, termsIn(line.unitDTO, goods.rate, termsOf(line), termRules()), by)
    }
    cost?.followAmount(line, by)
  }

  function setAmount(line: Line, amount: unknown): void {
    const exact = readNumber(amount)
    // A small count that rounds to 0 would wipe out the amount that the line has.
    const isLost = exact > 0 && roundAmount(exact) === 0 && readNumber(line[amountField]) > 0
    if (isLost) refuse('换算后数量为0,不能录入!')
    writeExact(line, amountField, exact, roundAmount)
    followAmount(line)
    followAssist(line)
  }

  /**
   * Returns the terms for a change of unit. The moneys stay, unless they belong only to the rounded amount shown.
   *
   * An example: 10 pieces for 10 become 3.33 boxes of 3, still for 10. If the user types the price 4, these 3.33 cost
   * 13.32; back in pieces, the 10 cost 13.33.
   */
  function termsToConvert(line: Line): Terms {
    const known = basis.read(line)
    const goods = goodsOf(line)
    const { exact, unit, isGift } = goods
    // Moneys that weren't worked out for this amount come from the server, and belong to the whole amount.
    if (known?.goods.exact !== exact) return shownTerms(line, exact)
    const { terms } = known
    const isWhole = readNumber(line[amountField]) === exact
    if (!isWhole || unitFactor(unit, terms.unit) !== 1) return { ...terms }
    // A gift shows no moneys, but its terms keep them.
    const { money, moneyWithTax, taxMoney } = isGift ? costOf(terms, goods, termRules()) : shownTerms(line)
    return { ...terms, money, moneyWithTax, taxMoney, unit, amount: exact }
  }

  /** Call it before the unit changes. The function that it returns shows the same goods in the new unit. */
  function hold(line: Line, unit: LineUnit): () => void {
    const terms = termsToConvert(line)
    // Units of unknown size can't be converted: only the unit's name changes.
    if (!readNumber(unit.value) || !readNumber(line.unitDTO?.value)) terms.unit = unit
    const showCost = cost?.hold(line, unit)
    return () => {
      show(line, terms)
      showCost?.()
    }
  }

  /** Converts amounts and prices to another unit: the same goods for the same money. */
  function convert(line: Line, unit: LineUnit): void {
    const showAgain = hold(line, unit)
    convertAmounts(line, unit, [amountField, ...(rules.amounts ?? [])])
    convertPrices(line, unit, rules.prices ?? [], roundPrice)
    line.unitDTO = unit
    showAgain()
    if (readNumber(line[amountField]) > 0) completeAssist(line, amountField)
  }

  /** Returns the terms after the user has typed a price or a money. */
  function termsWith(
    figure: keyof Figures,
    value: number,
    held: Terms,
    { shown, exact, rate }: Goods,
  ): Terms {
    const found =
      figure === 'money' && value === 0
        ? // The goods become free, but keep their prices.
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

  /** Updates the line after the user has typed a price or a money, or after an old one counts again. */
  function edit(line: Line, figure: keyof Figures, isTyped = true): void {
    const typed = line[fieldOf[figure]]
    const value = isPrice(figure) ? roundPrice(typed) : round(typed)
    const goods = goodsOf(line)
    const held = shownTerms(line, goods.exact)
    const terms = goods.isGift ? { ...held, [figure]: value } : termsWith(figure, value, held, goods)
    show(line, terms, amountField, isTyped ? figure : undefined)
    // An emptied field stays empty until a number is typed.
    if (typed === '') set(line, fieldOf[figure], typed)
  }

  /**
   * Returns the terms at a new tax rate. The money with tax stays, and the price follows from it or, without
   * such a money, from the price with tax.
   */
  function termsAtRate(line: Line, rate: number, goods: Goods): Terms {
    const { unit, exact, shown, isGift } = goods
    const terms = termsOf(line)
    const factor = unitFactor(unit, terms.unit)
    const all = exact * factor
    const amount = factor === 1 ? shown : all
    // A gift shows no moneys, but its terms keep them.
    const gross = isGift ? costOf(terms, goods, termRules()).moneyWithTax : readNumber(line[moneyWithTax])
    const paid = gross ? divide(gross, amount) : undefined
    const price = roundPrice((paid ?? terms.taxPrice) / (1 + rate))
    const money = paid === undefined ? readNumber(line[fields.money]) : round(price * amount)
    return {
      ...terms,
      price,
      money,
      moneyWithTax: gross,
      taxMoney: round(rules.taxesNet ? money * rate : gross - money),
      // The money may belong to the exact amount, although a rounded one is shown.
      amount: terms.amount === all ? all : amount,
    }
  }

  /** Updates moneys and second amount after the user has typed an amount or a count. */
  function changeAmount(line: Line, by: Field = amountField): void {
    forgetExact(line, by)
    followAmount(line, by)
    followAssist(line, by)
  }

  /**
   * Notes that the line's moneys are for its present amount: they stay if the user types it again. For lines from the
   * server that show their prices as sent; `read` does it for the others.
   */
  function remember(line: Line): void {
    const goods = goodsOf(line)
    basis.write(line, { terms: shownTerms(line, goods.exact), goods })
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
    remember,

    /** The figures that belong together, for the family's definition. */
    figures: {
      amounts: [amountField],
      terms: Object.values(termFields).filter((field) => field !== undefined),
      follow: (line: Line) => changeAmount(line),
      typedIn(line) {
        const typed = basis.read(line)?.typed
        return typed && { field: fieldOf[typed], isMoney: !isPrice(typed) }
      },
    } satisfies LineFigures<Field> as LineFigures,

    /** Returns the line's amount with all its decimals, for adding to it. */
    amountOf: (line: Line): number => readExact(line, amountField),

    /** Runs after the second amount was typed: the line's amount may follow, and then its moneys. */
    changeAssist(line: Line): void {
      const before = line[amountField]
      $qyJ4Calculation.changeAssistAmount(line, amountField, 'assistAmount')
      if (line[amountField] !== before) followAmount(line)
    },

    /** Sets the tax rate that the user has chosen. */
    changeRate(line: Line, rate: number, by?: Field): void {
      const goods = goodsOf(line, by)
      if (rate === goods.rate) return
      const terms = termsAtRate(line, rate, goods)
      set(line, fields.rate, rate)
      show(line, terms, by)
    },

    /**
     * Runs after the gift switch was tapped. A gift costs nothing, but keeps its terms for later. Goods that were read
     * as a gift have only prices.
     */
    changeGift(line: Line): void {
      const terms = termsOf(line)
      if (line.giftFlag || terms.money) show(line, terms)
      else edit(line, 'price', false)
    },

    /** Converts the line to a unit that the user has chosen, and refuses one in which the amount would round to 0. */
    changeUnit(line: Line, unit: LineUnit): void {
      refuseLost(line, unit, amountField)
      convert(line, unit)
    },

    /** Takes another unit for the number that the amount has. The prices are converted, and the moneys follow. */
    takeUnit(line: Line, unit: LineUnit): void {
      const terms = termsToConvert(line)
      line.unitDTO = unit
      show(line, terms)
      if (readNumber(line[amountField]) !== 0) followAssist(line)
    },

    /** Completes a line from the server: its prices follow from its moneys, if it has any. */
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
          : shownPrice(readNumber(price), round(sum), roundAmount(exact), termDecimals(), goods.shown)

      set(line, fields.price, priceOf(line[fields.price], line[fields.money]))
      set(line, fields.taxPrice, priceOf(line[taxPrice], line[moneyWithTax]))
      for (const field of [fields.money, fields.moneyWithTax, fields.taxMoney]) {
        if (field) set(line, field, round(line[field]))
      }
      remember(line)
    },
  }
}

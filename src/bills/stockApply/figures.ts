import { readNumber } from '@/core/pure/numbers'
import { shownPrice } from '@/core/pure/terms'
import { store } from '@/core/state/store'
import { j4LineMoney } from '@/bill-common/j4/figures/j4LineMoney'
import type { LineUnit } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import type { Line } from './record'

// Reference prices: a line may have none.

const fields = {
  amount: 'busUnitAmount',
  price: 'consultPrice',
  taxPrice: 'consultTaxPrice',
  rate: 'consultTax',
  money: 'consultMoney',
  moneyWithTax: 'consultMoneyWithTax',
  taxMoney: 'consultTaxMoney',
} as const

export const moneyFields = [fields.money, fields.taxMoney, fields.moneyWithTax] as const

/** Calculates a price from money, rounded like amounts. */
const pricePaid = ({ busUnitAmount }: Line, price: unknown, money: unknown): number =>
  shownPrice(readNumber(price), round(money), round(busUnitAmount), {
    price: store.sysPointSize,
    sent: store.sysPointSize,
  })

/** Like `pricePaid`. Money of 0 says nothing about the price while the line is edited: the price stays then. */
const priceOf = (line: Line, price: unknown, money: unknown): number =>
  round(line.busUnitAmount) && round(money) ? pricePaid(line, price, money) : round(price)

/** Updates the rounded figures that the screen shows. Call it after each change. */
export function showFigures(line: Line): Line {
  const { consultPrice, consultMoney, consultTaxPrice, consultMoneyWithTax } = line
  return Object.assign(line, {
    showPrice: priceOf(line, consultPrice, consultMoney),
    showTaxPrice: priceOf(line, consultTaxPrice, consultMoneyWithTax),
    showInMoney: round(line.consultMoney),
    showTaxInMoney: round(line.consultTaxMoney),
    showInMoneyWithTax: round(line.consultMoneyWithTax),
  })
}

/** Figures calculated from a typed price or money stay unrounded until the bill is saved. */
const typed = j4LineMoney<Line>(fields, {
  decimals: 'all',
  keepsNet: true,
  after(line) {
    line.consultTaxMoney = round(round(line.consultMoneyWithTax) - round(line.consultMoney))
    showFigures(line)
  },
})

type Typed = 'price' | 'taxPrice' | 'money' | 'moneyWithTax'

/** Takes over a price or money that was typed into its rounded field. */
export function takeFigure(line: Line, figure: Typed, value: unknown): void {
  line[fields[figure]] = readNumber(value)
  typed.edit(line, figure)
}

/** Changes the tax rate. The price with tax stays. */
export function changeRate(line: Line, rate: number): void {
  line.consultTax = rate
  if (line.consultTaxPrice != null) takeFigure(line, 'taxPrice', line.consultTaxPrice)
}

/** Runs a calculation, but leaves out moneys without a price. Their tax needs both of them. */
function updateKnown(line: Line, update: () => void): void {
  const { consultPrice, consultTaxPrice, consultMoney, consultMoneyWithTax, consultTaxMoney } = line
  update()
  if (consultPrice == null) Object.assign(line, { consultMoney, consultTaxMoney })
  if (consultTaxPrice == null) Object.assign(line, { consultMoneyWithTax, consultTaxMoney })
  showFigures(line)
}

/** Recalculates the moneys from the amount. */
export const followAmount = (line: Line): void => updateKnown(line, () => typed.followAmount(line))

const followAssist = (line: Line, edited: 'amount' | 'assistAmount') =>
  void $qyJ4Calculation.changeAssistAmount(line, fields.amount, edited)

export function changeAmount(line: Line): void {
  followAmount(line)
  followAssist(line, 'amount')
}

export const figures = { ...typed.figures, follow: changeAmount }

export function changeAssist(line: Line): void {
  followAssist(line, 'assistAmount')
  followAmount(line)
}

/** Corrects a wrong unit: the amount keeps its number, and the figures that the line has follow. */
export const changeUnit = (line: Line, unit: LineUnit): void =>
  updateKnown(line, () => typed.takeUnit(line, unit))

/** Completes a line read from the server: its prices follow from its moneys, or stay if there is no amount. */
export function readLine(line: Line): void {
  const amount = round(line.busUnitAmount)
  Object.assign(line, {
    busUnitAmount: amount,
    originalAmount: round(line.originalAmount),
    reduceAmount: round(line.reduceAmount),
  })
  if (amount === 0) {
    const prices = { consultPrice: round(line.consultPrice), consultTaxPrice: round(line.consultTaxPrice) }
    Object.assign(line, { ...prices, consultMoney: 0, consultMoneyWithTax: 0 })
  } else {
    const { consultMoney, consultMoneyWithTax } = line
    if (consultMoney != null) line.consultPrice = pricePaid(line, line.consultPrice, consultMoney)
    if (consultMoneyWithTax != null) {
      line.consultTaxPrice = pricePaid(line, line.consultTaxPrice, consultMoneyWithTax)
    }
  }
  showFigures(line)
  typed.remember(line)
}

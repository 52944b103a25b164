import { followAssistAmount } from '@/core/pure/j4Lines'
import { readNumber } from '@/core/pure/numbers'
import { inEdition } from '@/bill-common/editions'
import { j4LineMoney } from '@/bill-common/j4/figures/j4LineMoney'
import { round } from '@/bill-common/round'
import { store } from '@/core/state/store'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import type { Line } from './record'

export const amount = 'busUnitAmount'

const money = j4LineMoney<Line>({
  amount,
  price: 'consultPrice',
  taxPrice: 'consultTaxPrice',
  rate: 'consultTax',
  money: 'consultMoney',
  moneyWithTax: 'consultMoneyWithTax',
  taxMoney: 'consultTaxMoney',
})

export const hasAmount = (line: Line) => readNumber(line.busUnitAmount) !== 0

/** Recalculates the reference moneys from the amount. */
export const followAmount = (line: Line): void => money.followAmount(line)

/**
 * Recalculates the second amount, or the first one from it. One customer has rules of its own: the second amount
 * always follows the first, and determines it only where decimals are allowed.
 */
function followAssist(line: Line, edited: 'amount' | 'assistAmount'): void {
  const { sysOpenAssistUnitAmount, sysAssistAmountDecimal } = store.systemParams
  if (!inEdition('ED_IVY')) return void $qyJ4Calculation.changeAssistAmount(line, amount, edited)
  if (!sysOpenAssistUnitAmount || !line.goodsDTO?.hasAssistUnit) return
  const decimalsAllowed = sysAssistAmountDecimal === 1
  const follows = edited === 'amount' ? 'assistAmount' : decimalsAllowed ? 'amount' : undefined
  followAssistAmount(line, amount, edited, { follows, decimalsAllowed }, store.sysPointSize)
}

/** For the goods picker, where units can't be changed. */
export const pickedMoney = {
  followAmount,
  changeAmount,
  changeUnit: () => undefined,
  followAssist: (row: Line) => followAssist(row, 'assistAmount'),
}

export function changeAmount(line: Line): void {
  followAmount(line)
  followAssist(line, 'amount')
}

export const figures = { ...money.figures, follow: changeAmount }

export function changeAssist(line: Line): void {
  followAssist(line, 'assistAmount')
  followAmount(line)
}

/** Completes a line read from the server. Without an amount, its money is 0, but its prices stay for later. */
export function readLine(line: Line): void {
  money.read(line)
  if (!hasAmount(line)) Object.assign(line, { consultMoney: 0, consultMoneyWithTax: 0, consultTaxMoney: 0 })
  if (line.storeAmount) line.storeAmount = round(line.storeAmount)
}

import { j4LineMoney } from '@/bill-common/j4/j4LineMoney'
import { readNumber } from '@/core/pure/numbers'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import type { MoveLine } from './record'

const { changeAssistAmount } = $qyJ4Calculation

const fields = {
  amount: 'busUnitInAmount',
  price: 'price',
  taxPrice: 'taxPrice',
  rate: 'tax',
  money: 'inMoney',
  moneyWithTax: 'inMoneyWithTax',
  taxMoney: 'taxInMoney',
} as const

export const money = j4LineMoney<MoveLine>(fields, { keepsMoneys: true, taxesNet: true })

/** After each key in a line: an empty field counts as 0. */
const followTyped = (line: MoveLine): void => money.followAmount(line, readNumber(line.busUnitInAmount))

export function typeAmount(line: MoveLine): void {
  followTyped(line)
  changeAssistAmount(line, 'busUnitInAmount', 'amount')
}

export function typeAssist(line: MoveLine): void {
  changeAssistAmount(line, 'busUnitInAmount', 'assistAmount')
  followTyped(line)
}

/**
 * Where goods are picked, imported or scanned, the moneys are left to the server. Another unit converts the
 * prices all the same: what is typed later follows from them.
 */
export const serverMoney = {
  followAmount: (): void => {},
  changeAmount: (row: MoveLine): void => void changeAssistAmount(row, 'busUnitInAmount', 'amount'),
  changeUnit: j4LineMoney<MoveLine>(fields, { keepsMoneys: true, convertsPrices: true }).changeUnit,
}

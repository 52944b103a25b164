import { j4LineMoney, sentMoneyFields } from '@/bill-common/j4/figures/j4LineMoney'
import type { Line } from './record'

/** The money that the customer pays. The cost comes from the server; only its price is converted with the unit. */
export const money = j4LineMoney<Line>(sentMoneyFields, {
  decimals: 'money',
  keepsPrices: true,
  amounts: ['outOrderAmount'],
  prices: ['costPrice'],
})

/** The same money while goods are counted, and at a new tax rate: new prices have the decimals of amounts there. */
export const fineMoney = j4LineMoney<Line>(sentMoneyFields, {
  decimals: 'money',
  priceDecimals: 'amount',
  keepsPrices: true,
})

const cost = j4LineMoney<Line>(
  { amount: 'busUnitOutAmount', price: 'costPrice', money: 'outMoney' },
  { decimals: 'money', paysGifts: true },
)

/** Completes a line read from the server. Its cost price is calculated from its cost. */
export function readLine(line: Line): void {
  cost.read(line)
  money.read(line)
}

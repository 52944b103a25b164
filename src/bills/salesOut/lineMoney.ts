import { j4LineMoney, sentMoneyFields } from '@/bill-common/j4/j4LineMoney'
import type { Line } from './record'

/** What the customer pays for a line. The cost is the server's to say: only its price is shown in another unit. */
export const money = j4LineMoney<Line>(sentMoneyFields, {
  decimals: 'money',
  amounts: ['outOrderAmount'],
  prices: ['costPrice'],
})

const cost = j4LineMoney<Line>(
  { amount: 'busUnitOutAmount', price: 'costPrice', money: 'outMoney' },
  { decimals: 'money', paysGifts: true },
)

/** Completes a line as it arrives, with the price that its cost says. */
export function readLine(line: Line): void {
  cost.read(line)
  money.read(line)
}

import { j4LineMoney, sentMoneyFields } from '@/bill-common/j4/j4LineMoney'
import { divide, readNumber } from '@/core/pure/numbers'
import type { SaleLine } from './record'

/** What the customer pays for a line. What it costs the seller is the server's to say. */
export const money = j4LineMoney<SaleLine>(sentMoneyFields, {
  decimals: 'money',
  amounts: ['outOrderAmount'],
  prices: ['costPrice'],
})

/** Completes a line as it arrives: all prices follow from the moneys. */
export function readLine(line: SaleLine): void {
  const { giftFlag, outMoney, busUnitOutAmount, costPrice } = line
  const cost = giftFlag ? undefined : divide(readNumber(outMoney), readNumber(busUnitOutAmount))
  money.read(line)
  Object.assign(line, { outMoney: money.round(outMoney), costPrice: money.round(cost ?? costPrice) })
}

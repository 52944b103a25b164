import { j4LineMoney, sentMoneyFields } from '@/bill-common/j4/j4LineMoney'
import type { SaleLine } from './record'

/** What the goods cost the seller is the server's to say: another amount changes nothing of it here. */
const cost = {
  ...j4LineMoney<SaleLine>(
    { amount: 'busUnitOutAmount', price: 'costPrice', money: 'outMoney' },
    { decimals: 'money', paysGifts: true },
  ),
  followAmount: (): void => {},
}

/** What the customer pays for a line. */
export const money = j4LineMoney<SaleLine>(sentMoneyFields, {
  decimals: 'money',
  amounts: ['outOrderAmount'],
  cost,
})

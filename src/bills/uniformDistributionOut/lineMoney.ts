import { j4LineMoney, sentMoneyFields } from '@/bill-common/j4/j4LineMoney'
import type { DistributionLine } from './record'

/** What the store pays for a line, and what it costs the centre. */
export const money = j4LineMoney<DistributionLine>(sentMoneyFields, {
  decimals: 'money',
  countsInMoneyDecimals: true,
  amounts: ['outOrderAmount'],
  cost: { price: 'costPrice', money: 'outMoney' },
})

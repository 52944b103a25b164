import { j4LineMoney, sentMoneyFields } from '@/bill-common/j4/j4LineMoney'
import type { Line } from './record'

const decimals = { decimals: 'money', countsInMoneyDecimals: true } as const

/** What the goods cost the centre, given away or not. */
const cost = j4LineMoney<Line>(
  { amount: 'busUnitOutAmount', price: 'costPrice', money: 'outMoney' },
  { ...decimals, paysGifts: true },
)

/** What the store pays for a line; its cost goes along. */
export const money = j4LineMoney<Line>(sentMoneyFields, {
  ...decimals,
  amounts: ['outOrderAmount'],
  cost,
})

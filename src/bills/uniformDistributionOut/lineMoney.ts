import { j4LineMoney, sentMoneyFields } from '@/bill-common/j4/figures/j4LineMoney'
import type { Line } from './record'

const decimals = { decimals: 'money', countsInMoneyDecimals: true } as const

/** The centre's cost, which is calculated for gifts, too. */
const cost = j4LineMoney<Line>(
  { amount: 'busUnitOutAmount', price: 'costPrice', money: 'outMoney' },
  { ...decimals, paysGifts: true },
)

/** The money that the store pays. The cost is recalculated with it. */
export const money = j4LineMoney<Line>(sentMoneyFields, {
  ...decimals,
  amounts: ['outOrderAmount'],
  cost,
})

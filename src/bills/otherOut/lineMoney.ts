import { j4LineMoney } from '@/bill-common/j4/figures/j4LineMoney'
import type { Line } from './record'

/** These lines have a single price and a single money field, both without tax. */
const single = j4LineMoney<Line>(
  { amount: 'busUnitOutAmount', price: 'price', money: 'outMoney' },
  { pricesGifts: true },
)

/** A new unit corrects a wrong one: the amount keeps its number. */
export const money = { ...single, changeUnit: single.takeUnit }

import { j4LineMoney } from '@/bill-common/j4/figures/j4LineMoney'
import type { Line } from './record'

/** New goods have no price: the server finds their cost when the bill is stored. */
export const money = j4LineMoney<Line>(
  {
    amount: 'busUnitInAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'tax',
    money: 'inMoney',
    moneyWithTax: 'inMoneyWithTax',
    taxMoney: 'taxInMoney',
  },
  { keepsNet: true, taxesNet: true, emptyIsZero: true, pricesGifts: true },
)

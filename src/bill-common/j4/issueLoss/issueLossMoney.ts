import type { IssueLossLine } from './issueLossLine'
import { j4LineMoney } from '../figures/j4LineMoney'

/** The money rules of department issues and loss reports. */
export const issueLossMoney = j4LineMoney<IssueLossLine>(
  {
    amount: 'busUnitOutAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'tax',
    money: 'outMoney',
    moneyWithTax: 'outMoneyWithTax',
    taxMoney: 'taxOutMoney',
  },
  { keepsNet: true, giftKeepsGross: true, emptyIsZero: true, pricesGifts: true },
)

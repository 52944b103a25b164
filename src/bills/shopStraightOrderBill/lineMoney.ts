import { j4LineMoney } from '@/bill-common/j4/figures/j4LineMoney'
import type { Line } from './record'

/** The centre's cost, which is calculated for gifts, too. */
export const cost = j4LineMoney<Line>(
  {
    amount: 'busUnitAmount',
    price: 'costPrice',
    taxPrice: 'costTaxPrice',
    rate: 'costTaxes',
    money: 'noTaxCostMoney',
    moneyWithTax: 'costMoneyWithTax',
    taxMoney: 'costTaxMoney',
  },
  { decimals: 'money', taxesNet: true, paysGifts: true },
)

/** The money that the store pays. The cost is recalculated with it. */
export const money = j4LineMoney<Line>(
  {
    amount: 'busUnitAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'taxes',
    money: 'money',
    moneyWithTax: 'moneyWithTax',
    taxMoney: 'taxMoney',
  },
  { decimals: 'money', cost },
)

import { j4LineMoney } from '@/bill-common/j4/j4LineMoney'
import type { Line } from './record'

/** What the goods cost the centre, given away or not. */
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

/** What the store pays for a line; its cost goes along. */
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

import { j4LineMoney } from '@/bill-common/j4/j4LineMoney'
import type { DistributionLine } from './record'

/** What the store pays for a line, and what it costs the centre. */
export const money = j4LineMoney<DistributionLine>(
  {
    amount: 'busUnitOutAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'sendTaxes',
    money: 'sendMoney',
    moneyWithTax: 'sendMoneyWithTax',
    taxMoney: 'sendTaxMoney',
  },
  {
    decimals: 'money',
    countsInMoneyDecimals: true,
    amounts: ['outOrderAmount'],
    cost: { price: 'costPrice', money: 'outMoney' },
  },
)

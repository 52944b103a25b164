import { j4LineMoney } from '@/bill-common/j4/j4LineMoney'
import type { LineUnit } from '@/bill-common/lines'
import type { PassedLine } from './record'

const paid = j4LineMoney<PassedLine>(
  {
    amount: 'busUnitAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'taxes',
    money: 'money',
    moneyWithTax: 'moneyWithTax',
    taxMoney: 'taxMoney',
  },
  { readDecimals: 'money', prices: ['costPrice', 'costTaxPrice'] },
)

/** What the goods cost the centre. The store's moneys lead: they convert amounts and units. */
export const cost = j4LineMoney<PassedLine>(
  {
    amount: 'busUnitAmount',
    price: 'costPrice',
    taxPrice: 'costTaxPrice',
    rate: 'costTaxes',
    money: 'noTaxCostMoney',
    moneyWithTax: 'costMoneyWithTax',
    taxMoney: 'costTaxMoney',
  },
  { readDecimals: 'money', taxesNet: true, countsGifts: true },
)

const withCost =
  <Rest extends unknown[]>(change: (line: PassedLine, ...rest: Rest) => void, follow = cost.followAmount) =>
  (line: PassedLine, ...rest: Rest): void => {
    change(line, ...rest)
    follow(line)
  }

/** What the store pays for a line; what it costs the centre goes along. */
export const money = {
  edit: paid.edit,
  changeRate: paid.changeRate,
  read: withCost(paid.read, cost.read),
  followAmount: withCost<[]>(paid.followAmount),
  changeAmount: withCost(paid.changeAmount),
  changeAssist: withCost(paid.changeAssist),
  changeUnit: withCost<[LineUnit]>(paid.changeUnit, cost.settle),
}

import { completeAssist } from '@/bill-common/j4/assistAmount'
import { j4LineMoney } from '@/bill-common/j4/j4LineMoney'
import { convertAmounts, convertPrices, refuseLost } from '@/bill-common/j4/otherUnit'
import type { LineUnit } from '@/bill-common/lines'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import type { MoveLine } from './record'

const amount = 'busUnitInAmount'

export const money = j4LineMoney<MoveLine>(
  {
    amount,
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'tax',
    money: 'inMoney',
    moneyWithTax: 'inMoneyWithTax',
    taxMoney: 'taxInMoney',
  },
  { keepsNet: true, taxesNet: true, emptyIsZero: true, pricesGifts: true },
)

/**
 * Where goods are picked, imported or scanned, the moneys are left to the server. Another unit converts the
 * prices all the same: what is typed later follows from them.
 */
export const serverMoney = {
  followAmount: (): void => {},
  changeAmount: (row: MoveLine): void => void $qyJ4Calculation.changeAssistAmount(row, amount, 'amount'),
  changeUnit(row: MoveLine, unit: LineUnit): void {
    refuseLost(row, unit, amount)
    convertAmounts(row, unit, [amount])
    convertPrices(row, unit, ['price', 'taxPrice'])
    row.unitDTO = unit
    completeAssist(row, amount)
  },
}

import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { houseOf, returnMoney, type ReturnHeader, type ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { billFamilies } from '@/core/pure/billFamilies'

export const money = returnMoney<ReturnLine>({ priceDecimals: 'money' })

export const shopStraightRtnBill = defineJ4Family<ReturnHeader, ReturnLine, 'shopStraightRtnBill'>({
  ...billFamilies.shopStraightRtnBill,
  user: 'both',
  userOf: { read: 'path' },
  houseOf,
  prepareLine: money.read,
  figures: money.figures,
})

import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { houseOf, returnMoney, type ReturnHeader, type ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { billFamilies } from '@/core/pure/billFamilies'
import { can } from './record'

export const money = returnMoney<ReturnLine>({ priceDecimals: 'money' })

export const shopStraightRtnBill = defineJ4Family<ReturnHeader, ReturnLine, 'shopStraightRtnBill'>({
  ...billFamilies.shopStraightRtnBill,
  user: 'both',
  userOf: { read: 'path' },
  // A new bill is editable for everyone who may add one, even without the right to save stored bills.
  isEditable: ({ id, billState }): boolean => !id || (billState !== 1 && can('save')),
  houseOf,
  prepareLine: money.read,
  figures: money.figures,
})

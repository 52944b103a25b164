import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { houseOf, returnMoney, roundReturned } from '@/bill-common/j4/returns/returnLine'
import { billFamilies } from '@/core/pure/billFamilies'
import { can, type Header, type Line } from './record'

export const sendReturnOrder = defineJ4Family<Header, Line, 'shopDirectRtnBill'>({
  ...billFamilies.sendReturnOrder,
  user: 'both',
  userOf: { read: 'path' },
  // A new bill is editable for everyone who may add one, even without the right to save stored bills.
  isEditable: ({ id, billState }): boolean => !id || (billState !== 1 && can('save')),
  houseOf,
  prepareLine: roundReturned,
  figures: returnMoney<Line>().figures,
})

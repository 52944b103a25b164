import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isWeighingFree } from '@/bill-common/j4/j4Header'
import { houseOf, returnMoney, type ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { billFamilies } from '@/core/pure/billFamilies'
import { can, type Header } from './record'

export const money = returnMoney<ReturnLine>({ priceDecimals: 'money' })

export const uniformDistributionRtnBill = defineJ4Family<Header, ReturnLine, 'uniformDistributionRtnBill'>({
  ...billFamilies.uniformDistributionRtnBill,
  user: 'both',
  userOf: { read: 'path' },
  posted: ['weighBill', 'unWeighBill', 'endWeighBill'],
  // A new bill is editable for everyone who may add one, even without the right to save stored bills.
  isEditable: (header): boolean =>
    !header.id || (header.billState !== 1 && can('save') && isWeighingFree(header)),
  houseOf,
  prepareLine: money.read,
  figures: money.figures,
})

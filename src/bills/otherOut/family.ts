import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isWeighingFree } from '@/bill-common/j4/j4Header'
import { billFamilies } from '@/core/pure/billFamilies'
import { money } from './lineMoney'
import { can, houseOf, type Header, type Line } from './record'

/** Goods that leave a warehouse without being sold, issued or lost. */
export const otherOut = defineJ4Family<Header, Line, 'otherOutBill'>({
  ...billFamilies.otherOut,
  user: 'both',
  userOf: {
    read: 'none',
    modify: 'query',
    unCheck: 'query',
    delete: 'query',
    editAndCheck: 'path',
    reCheck: 'path',
  },
  // A new bill is editable for everyone who may add one, even without the right to save stored bills.
  isEditable: (header): boolean =>
    !header.id || (header.billState !== 1 && can('save') && isWeighingFree(header)),
  houseOf,
  prepareLine: money.read,
  figures: money.figures,
})

import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { billFamilies } from '@/core/pure/billFamilies'
import { money } from './lineMoney'
import { houseOf, type Header, type Line } from './record'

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
  houseOf,
  prepareLine: money.read,
  figures: money.figures,
})

import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { billFamilies } from '@/core/pure/billFamilies'
import { money, readLine } from './lineMoney'
import { isForeign, type Header, type Line } from './record'

export const salesOut = defineJ4Family<Header, Line, 'salesOutBill'>({
  ...billFamilies.salesOut,
  user: 'path',
  userOf: { read: 'none', unReCheck: 'both', weighBill: 'both', unWeighBill: 'both', endWeighBill: 'both' },
  untold: ['editAndCheck', 'batchCheck'],
  isEditable: (header, part) => part === 'header' || !isForeign(header),
  prepareLine: readLine,
  figures: money.figures,
})

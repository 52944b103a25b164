import { openUnless } from '@/bill-common/family'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isWeighingFree } from '@/bill-common/j4/j4Header'
import { billFamilies } from '@/core/pure/billFamilies'
import { money, readLine } from './lineMoney'
import { can, isForeign, type Header, type Line } from './record'

/** A new bill is open to everyone who may add one, even without the right to save stored bills. */
const isClosed = (header: Header): boolean =>
  Boolean(header.id) && (header.billState === 1 || !can('save') || !isWeighingFree(header))
const areLinesClosed = (header: Header): boolean => isClosed(header) || isForeign(header)

export const salesOut = defineJ4Family<Header, Line, 'salesOutBill'>({
  ...billFamilies.salesOut,
  user: 'path',
  userOf: { read: 'none', unReCheck: 'both', weighBill: 'both', unWeighBill: 'both', endWeighBill: 'both' },
  untold: ['editAndCheck', 'batchCheck'],
  isEditable: openUnless({ header: isClosed, lines: areLinesClosed, editor: areLinesClosed }),
  prepareLine: readLine,
  figures: money.figures,
})

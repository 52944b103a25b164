import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { round } from '@/bill-common/round'
import { billFamilies } from '@/core/pure/billFamilies'
import { figures } from './lineRules'
import { can, type Header, type Line } from './record'

/** A store applies for goods of another one, which agrees or refuses. */
export const moveOrder = defineJ4Family<Header, Line, 'shopMoveApplyBill'>({
  ...billFamilies.moveOrder,
  user: 'query',
  userOf: { read: 'first' },
  // Whoever may add a bill fills it in, also without the right to save stored ones.
  isEditable: ({ id, billState }): boolean => !id || (billState !== 1 && can('save')),
  figures,
  prepareLine: (line) => (line.busUnitAmount = round(line.busUnitAmount)),
})

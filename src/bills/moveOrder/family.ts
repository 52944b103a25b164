import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { round } from '@/bill-common/round'
import { billFamilies } from '@/core/pure/billFamilies'
import { figures } from './lineRules'
import type { Header, Line } from './record'

/** Transfer applications: a store asks another one for goods, which agrees or refuses. */
export const moveOrder = defineJ4Family<Header, Line, 'shopMoveApplyBill'>({
  ...billFamilies.moveOrder,
  user: 'query',
  userOf: { read: 'first' },
  figures,
  prepareLine: (line) => (line.busUnitAmount = round(line.busUnitAmount)),
})

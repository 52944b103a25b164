import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { billFamilies } from '@/core/pure/billFamilies'
import { figures, prepareLine } from './lineRules'
import type { Header, Line } from './record'

export const shopMoveOut = defineJ4Family<Header, Line, 'shopMoveOutBill'>({
  ...billFamilies.shopMoveOut,
  user: 'query',
  userOf: { read: 'none', weighBill: 'both', unWeighBill: 'both', endWeighBill: 'both' },
  prepareLine,
  figures,
})

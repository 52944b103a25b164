import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { billFamilies } from '@/core/pure/billFamilies'
import { figures, prepareLine } from './lineRules'
import type { Header, Line } from './record'

export const shopMoveIn = defineJ4Family<Header, Line, 'shopMoveInBill'>({
  ...billFamilies.shopMoveIn,
  user: 'query',
  userOf: { read: 'none' },
  prepareLine,
  figures,
})

import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { billFamilies } from '@/core/pure/billFamilies'
import { figures, prepareLine } from './lineRules'
import { can, type Header, type Line } from './record'

export const shopMoveIn = defineJ4Family<Header, Line, 'shopMoveInBill'>({
  ...billFamilies.shopMoveIn,
  user: 'query',
  userOf: { read: 'none' },
  isEditable: ({ billState }): boolean => billState !== 1 && can('save'),
  prepareLine,
  figures,
})

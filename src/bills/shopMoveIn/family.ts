import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { billFamilies } from '@/core/pure/billFamilies'
import { figures, prepareLine } from './lineRules'
import { can, type TransferInHeader, type TransferInLine } from './record'

export const shopMoveIn = defineJ4Family<TransferInHeader, TransferInLine, 'shopMoveInBill'>({
  ...billFamilies.shopMoveIn,
  user: 'query',
  userOf: { read: 'none' },
  isEditable: ({ billState }): boolean => billState !== 1 && can('save'),
  prepareLine,
  figures,
})

import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { billFamilies } from '@/core/pure/billFamilies'
import { money } from './lineMoney'
import { can, houseOf, type Header, type Line } from './record'

export const shopStraightOrderBill = defineJ4Family<Header, Line, 'shopStraightOrderBill'>({
  ...billFamilies.shopStraightOrderBill,
  // The capital H is the server's.
  answerKey: 'stockOrderBills',
  user: 'path',
  userOf: { modify: 'both', editAndCheck: 'both', ediBackBill: 'both' },
  untold: ['editAndCheck', 'batchCheck'],
  // Whoever may add an order fills it in, also without the right to save stored ones.
  isEditable: ({ id, billState }): boolean => !id || (billState !== 1 && can('save')),
  houseOf,
  prepareLine: money.read,
  figures: money.figures,
  sentFields: ({ houseDTO }, lines) => ({
    houseDTO: lines.find(({ changeType }) => changeType === 'add')?.outHouseDTO ?? houseDTO,
  }),
})

import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isUnaudited } from '@/bill-common/j4/j4Header'
import { billFamilies } from '@/core/pure/billFamilies'
import { money } from './lineMoney'
import { houseOf, type Header, type Line } from './record'

export const shopStraightOrderBill = defineJ4Family<Header, Line, 'shopStraightOrderBill'>({
  ...billFamilies.shopStraightOrderBill,
  // The server answers with this key, not with the resource's name.
  answerKey: 'stockOrderBills',
  user: 'path',
  userOf: { modify: 'both', editAndCheck: 'both', ediBackBill: 'both' },
  untold: ['editAndCheck', 'batchCheck'],
  isStorable: isUnaudited,
  houseOf,
  prepareLine: money.read,
  figures: money.figures,
  sentFields: ({ houseDTO }, lines) => ({
    houseDTO: lines.find(({ changeType }) => changeType === 'add')?.outHouseDTO ?? houseDTO,
  }),
})

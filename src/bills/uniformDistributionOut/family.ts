import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { billFamilies } from '@/core/pure/billFamilies'
import { money } from './lineMoney'
import { houseOf, type Header, type Line } from './record'

/** Shipments of a distribution centre to its stores. */
export const uniformDistributionOut = defineJ4Family<Header, Line, 'distributionOutBill'>({
  ...billFamilies.uniformDistributionOut,
  user: 'path',
  userOf: { read: 'none', unReCheck: 'both', weighBill: 'both', unWeighBill: 'both', endWeighBill: 'both' },
  untold: ['editAndCheck', 'batchCheck'],
  houseOf,
  prepareLine: money.read,
  figures: money.figures,
  // The server expects a single warehouse for the bill: the one of its first new line.
  sentFields: ({ houseDTO }, lines) => ({
    houseDTO: lines.find(({ changeType }) => changeType === 'add')?.outHouseDTO ?? houseDTO,
  }),
})

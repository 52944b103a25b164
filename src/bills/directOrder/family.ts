import { billFamilies } from '@/core/pure/billFamilies'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { editsOnly, houseOf, receiptMoney, roundMoneys } from '@/bill-common/j4/receipt'
import type { Header, Line } from './record'

export const directOrder = defineJ4Family<Header, Line, 'shopStraightInBill'>({
  ...billFamilies.directOrder,
  user: 'query',
  userOf: { read: 'none', weighBill: 'both', unWeighBill: 'both', endWeighBill: 'both' },
  houseOf,
  figures: receiptMoney<Line>().figures,
  sentContent: editsOnly,
  completeLines: roundMoneys,
})

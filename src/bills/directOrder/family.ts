import { billFamilies } from '@/core/pure/billFamilies'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { editsOnly, houseOf, receiptMoney, roundMoneys } from '@/bill-common/j4/receipts/receipt'
import type { Header, Line } from './record'

const { remember, figures } = receiptMoney<Line>()

export const directOrder = defineJ4Family<Header, Line, 'shopStraightInBill'>({
  ...billFamilies.directOrder,
  user: 'query',
  userOf: { read: 'none', weighBill: 'both', unWeighBill: 'both', endWeighBill: 'both' },
  houseOf,
  prepareLine: remember,
  figures,
  sentContent: editsOnly,
  completeLines: roundMoneys,
})

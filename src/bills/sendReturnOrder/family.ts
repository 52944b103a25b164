import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { houseOf, returnMoney, roundReturned } from '@/bill-common/j4/returns/returnLine'
import { billFamilies } from '@/core/pure/billFamilies'
import type { Header, Line } from './record'

export const sendReturnOrder = defineJ4Family<Header, Line, 'shopDirectRtnBill'>({
  ...billFamilies.sendReturnOrder,
  user: 'both',
  userOf: { read: 'path' },
  houseOf,
  prepareLine: roundReturned,
  figures: returnMoney<Line>().figures,
})

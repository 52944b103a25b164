import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { houseOf, returnMoney, roundReturned } from '@/bill-common/j4/returns/returnLine'
import { billFamilies } from '@/core/pure/billFamilies'
import type { Header, Line } from './record'

const { remember, figures } = returnMoney<Line>()

export const sendReturnOrder = defineJ4Family<Header, Line, 'shopDirectRtnBill'>({
  ...billFamilies.sendReturnOrder,
  user: 'both',
  userOf: { read: 'path' },
  houseOf,
  prepareLine(line) {
    roundReturned(line)
    remember(line)
  },
  figures,
})

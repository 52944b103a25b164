import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { houseOf, returnMoney, type ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { billFamilies } from '@/core/pure/billFamilies'
import type { Header } from './record'

export const money = returnMoney<ReturnLine>({ priceDecimals: 'money' })

export const uniformDistributionRtnBill = defineJ4Family<Header, ReturnLine, 'uniformDistributionRtnBill'>({
  ...billFamilies.uniformDistributionRtnBill,
  user: 'both',
  userOf: { read: 'path' },
  posted: ['weighBill', 'unWeighBill', 'endWeighBill'],
  houseOf,
  prepareLine: money.read,
  figures: money.figures,
})

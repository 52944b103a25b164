import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isUnaudited, isWeighingFree } from '@/bill-common/j4/j4Header'
import { houseOf, returnMoney, type ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { billFamilies } from '@/core/pure/billFamilies'
import type { Header } from './record'

/** A new unit keeps the money with tax; the net money is recalculated from the tax rate. */
export const money = returnMoney<ReturnLine>({ keepsNet: false, freeKeepsPrice: true })

export const shopReturnBill = defineJ4Family<Header, ReturnLine, 'shopReturnBill'>({
  ...billFamilies.shopReturnBill,
  user: 'both',
  userOf: { reCheck: 'path', unReCheck: 'path' },
  isStorable: isUnaudited,
  // The reason of a return and its photos can be given while the goods are weighed.
  isEditable: (header, part) =>
    (part === 'editor' || isWeighingFree(header)) && (part === 'header' || header.stockType !== 2),
  houseOf,
  prepareLine: money.read,
  figures: money.figures,
})

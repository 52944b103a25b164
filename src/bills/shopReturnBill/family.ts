import { openUnless } from '@/bill-common/family'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isWeighingFree, storedClosedTo } from '@/bill-common/j4/j4Header'
import { houseOf, returnMoney, type ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { billFamilies } from '@/core/pure/billFamilies'
import { can, type Header } from './record'

/** A new unit keeps the money with tax; the net money is recalculated from the tax rate. */
export const money = returnMoney<ReturnLine>({ keepsNet: false, freeKeepsPrice: true })

const isClosed = storedClosedTo(can)

const isSoldOn = ({ stockType }: Header) => stockType === 2

export const shopReturnBill = defineJ4Family<Header, ReturnLine, 'shopReturnBill'>({
  ...billFamilies.shopReturnBill,
  user: 'both',
  userOf: { reCheck: 'path', unReCheck: 'path' },
  isEditable: openUnless<Header>({
    header: (header) => isClosed(header) || !isWeighingFree(header),
    lines: (header) => isClosed(header) || !isWeighingFree(header) || isSoldOn(header),
    // The reason for a return can be given while its goods are weighed.
    editor: (header) => isClosed(header) || isSoldOn(header),
  }),
  houseOf,
  prepareLine: money.read,
  figures: money.figures,
})

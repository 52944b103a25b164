import { openUnless } from '@/bill-common/family'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { approvalLocks } from '@/bill-common/j4/j4Header'
import { billFamilies } from '@/core/pure/billFamilies'
import { prepareLine } from './quotes'
import { BILL_TYPE, can, isSet, type Header, type Line } from './record'

/** Whoever may add a comparison fills it in, also without the right to save stored ones. */
const isClosed = ({ id, planState }: Header) => Boolean(id) && (planState === 1 || !can('save'))
/** Settles from whom goods are bought, and for how much, out of what suppliers have quoted. */
export const stockPriceParity = defineJ4Family<Header, Line, 'stockPriceParity'>({
  ...billFamilies.stockPriceParity,
  answerKey: 'stockPriceParityBills',
  user: 'path',
  userOf: { editAndCheck: 'both' },
  approval: {
    billType: BILL_TYPE,
    isOn: () => isSet('sysEnableStockPriceParityApproval'),
    ofAnyShop: true,
  },
  isEditable: openUnless(approvalLocks(isClosed)),
  prepareLine,
  dateField: 'quotationDate',
})

import { openUnless } from '@/bill-common/family'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { approvalLocks } from '@/bill-common/j4/j4Header'
import { billFamilies } from '@/core/pure/billFamilies'
import { prepareLine } from './quotes'
import { BILL_TYPE, can, isSet, type Header, type Line } from './record'

/** A new comparison is open to everyone who may add one, even without the right to save stored ones. */
const isClosed = ({ id, planState }: Header) => Boolean(id) && (planState === 1 || !can('save'))
/** Price comparisons: the user chooses suppliers and prices from the quotes. */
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

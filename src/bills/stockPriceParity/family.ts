import { isUnsubmitted } from '@/bill-common/j4/inquiry/inquiryHeader'
import { closedByRefusal } from '@/bill-common/j4/j4Header'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { billFamilies } from '@/core/pure/billFamilies'
import { prepareLine } from './quotes'
import { BILL_TYPE, isSet, type Header, type Line } from './record'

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
  isStorable: isUnsubmitted,
  isEditable: closedByRefusal('editor'),
  prepareLine,
  dateField: 'quotationDate',
})

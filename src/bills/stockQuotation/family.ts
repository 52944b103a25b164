import { isSent, isUnsubmitted } from '@/bill-common/j4/inquiry/inquiryHeader'
import { closedByRefusal } from '@/bill-common/j4/j4Header'
import { defineJ4Family, type J4Family } from '@/bill-common/j4/j4Family'
import type { FoundBill } from '@/bill-common/findMade'
import { round } from '@/bill-common/round'
import { billFamilies } from '@/core/pure/billFamilies'
import { setDateTime } from '@/core/pure/dates'
import { BILL_TYPE, isOn, mayReprice, type Header, type Line } from './record'

/** True once the suppliers have been asked: from then on, only they set the prices. */
export const isPricedBySuppliers = (header: Header) => !mayReprice() && isSent(header, '1', '2', '3')

const roundedOnArrival = [
  'price',
  'priceWithTax',
  'finalPrice',
  'seePrice',
  'inquiryPrice',
  'inquiryPriceWithTax',
] as const

export const prepareLine = (line: Line): void => {
  for (const field of roundedOnArrival) line[field] = round(line[field])
}

/** Quotations: several suppliers are asked for their prices of some goods. */
export const stockQuotation: J4Family<Header, Line, 'stockQuotation'> = defineJ4Family({
  ...billFamilies.stockQuotation,
  answerKey: 'stockQuotationBills',
  user: 'path',
  userOf: { editAndCheck: 'both', sendEDIcheckSup: 'both', sendBill: 'both', reSendBillToEDI: 'both' },
  approval: {
    billType: BILL_TYPE,
    isOn: () => isOn('SysEnableStockQuotationApproval'),
    ofAnyShop: true,
    ending: 'Approval',
  },
  // While the suppliers work on their quotes, the quotation can't be saved.
  isStorable: (header) => isUnsubmitted(header) && !isSent(header, '1', '2') && !isPricedBySuppliers(header),
  isEditable: closedByRefusal('editor'),
  prepareLine,
  dateField: 'quotationDate',
  findListed: ({ from, to, ...paging }) =>
    stockQuotation.requests.list<FoundBill>({
      ...paging,
      paged: true,
      quotationDateStart: setDateTime(from, '时分'),
      quotationDateEnd: setDateTime(to, '时分'),
    }),
})

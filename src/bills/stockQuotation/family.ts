import { isSent, isUnsubmitted } from '@/bill-common/j4/inquiry/inquiryHeader'
import { closedByRefusal, isAtStage } from '@/bill-common/j4/j4Header'
import { defineJ4Family, type J4Family } from '@/bill-common/j4/j4Family'
import type { FoundBill } from '@/bill-common/findMade'
import { round } from '@/bill-common/round'
import { billFamilies } from '@/core/pure/billFamilies'
import { setDateTime } from '@/core/pure/dates'
import { BILL_TYPE, can, isOn, mayReprice, type Header, type Line } from './record'

/** True while the suppliers work on their quotes, and afterwards if their prices are final. */
export const isPricedBySuppliers = (header: Header): boolean =>
  isSent(header, '1', '2') || (isSent(header, '3') && !mayReprice())

/** True if an audit can still store the header, whose names and dates may change while the suppliers work. */
const isAuditable = (header: Header) =>
  isSent(header, '1', '2') && can('check') && (!can('submitStoreBill') || isAtStage(header, '-1'))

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
  isStorable: (header) => isUnsubmitted(header) && (!isPricedBySuppliers(header) || isAuditable(header)),
  isEditable: (header, part) =>
    part === 'header' || (!isPricedBySuppliers(header) && closedByRefusal('editor')(header, part)),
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

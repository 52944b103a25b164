import { isSent, isUnsubmitted } from '@/bill-common/j4/inquiry/inquiryHeader'
import type { BillPart } from '@/bill-common/family'
import { isAtStage, isPastApproval } from '@/bill-common/j4/j4Header'
import { defineJ4Family, type J4Family } from '@/bill-common/j4/j4Family'
import type { FoundBill } from '@/bill-common/findMade'
import { round } from '@/bill-common/round'
import { billFamilies } from '@/core/pure/billFamilies'
import { setDateTime } from '@/core/pure/dates'
import { BILL_TYPE, can, isOn, mayReprice, type Bill, type Header, type Line } from './record'

/** True while the suppliers work on their quotes, and afterwards if their prices are final. Only an audit stores it. */
export const isPricedBySuppliers = (header: Header): boolean =>
  isSent(header, '1', '2') || (isSent(header, '3') && !mayReprice())

const openParts = {
  // Names and dates can still change while the suppliers work.
  header: (header: Header) => !isSent(header, '3') || mayReprice(),
  lines: (header: Header) => !isPricedBySuppliers(header),
  // The final prices are set once the suppliers have given theirs.
  editor: (header: Header) => isAtStage(header, '-1', '0'),
}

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
  isStorable: isUnsubmitted,
  isEditable: (header, part) => openParts[part](header),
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

/** Whether the user can change a part and store it. Without "保存", that takes an audit. */
export const canEdit = (bill: Bill, part: BillPart): boolean =>
  bill.isEditable(part) &&
  (!isPricedBySuppliers(bill.header) || (can('check') && isPastApproval(bill.header, bill)))

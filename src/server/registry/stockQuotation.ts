import { put } from './rows'

const bill = '/accounts/{shopId}/stockquotationbills/{billId}/users/{userId}'

export const stockQuotation = {
  // The approval workflow of quotations has its own operation names.
  submitStoreBill: put(bill, { m: 'submitStoreBillApproval' }),
  unSubmitStoreBill: put(bill, { m: 'unSubmitStoreBillApproval' }),
  agreedBill: put(bill, { m: 'agreedBillApproval' }),
  refuseBill: put(bill, { m: 'refuseBillApproval' }),

  refreshAccounts: put(bill, { m: 'refreshAccounts' }),
  sendEDIcheckSup: put(bill, { m: 'sendEDIcheckSup', userId: '{userId}' }),
  sendBillToSupplierMail: put(bill, { m: 'sendBill', userId: '{userId}' }),
  reSendBillToEDI: put(bill, { m: 'reSendBillToEDI', userId: '{userId}' }),
}

import { cloudBill } from './cloudBill'
import { put, search } from './rows'

const bills = '/accounts/{shopId}/stockOrderBill'
const bill = `${bills}/{billId}/users/{userId}` as const

export const stockOrderBill4cld = {
  ...cloudBill('stockOrderBill'),
  getAccountListData: search(`${bills}/users/{userId}/centerPurchaseUsers`),
  // The pickers pass the bill's supplier as an argument for every family, but this
  // resource reads it from the body.
  getItemByClass: search(`${bills}/users/{userId}/centerPurchaseDetails`, {}, { args: ['supplierId?'] }),
  copyOrder: put(bill, { userId: '{userId}', m: 'copyBill' }),
  sendEdi: put(bill, { userId: '{userId}', m: 'sendBill' }),
}

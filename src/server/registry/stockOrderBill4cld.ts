import { cloudBill } from './cloudBill'
import { post, put } from './rows'

const bills = '/accounts/{shopId}/stockOrderBill'
const bill = `${bills}/{billId}/users/{userId}` as const

export const stockOrderBill4cld = {
  ...cloudBill('stockOrderBill'),
  getAccountListData: post(`${bills}/users/{userId}/centerPurchaseUsers`),
  // The pickers give every bill's supplier; this resource reads it from the body alone.
  getItemByClass: post(`${bills}/users/{userId}/centerPurchaseDetails`, {}, { args: ['supplierId?'] }),
  copyOrder: put(bill, { userId: '{userId}', m: 'copyBill' }),
  sendEdi: put(bill, { userId: '{userId}', m: 'sendBill' }),
}

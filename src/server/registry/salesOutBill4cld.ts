import { cloudBill } from './cloudBill'
import { post, put } from './rows'

const bill = '/accounts/{shopId}/salesout/{billId}'

export const salesOutBill4cld = {
  ...cloudBill('salesout'),
  getItemByClass: post('/accounts/{accountId}/users/{userId}/salesoutbilldetails'),
  checkOrder: put(`${bill}/users/{userId}`, { m: 'editAndCheck' }),
  uncheckOrder: put(`${bill}/users/{userId}`, { m: 'unCheck' }),
  copyOrder: put(bill, { userId: '{userId}', m: 'copy' }),
  scanCode: post('/accounts/{shopId}/users/{userId}/salesoutbilldetails/scancode'),
}

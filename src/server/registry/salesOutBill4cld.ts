/*
 * Adapts the shared cloud bill operations to sales issues, whose paths differ in places.
 */
import { cloudBill } from './cloudBill'
import { put, search } from './rows'

const bill = '/accounts/{shopId}/salesout/{billId}'

/**
 * The spread stays first, so that rows below it replace shared ones of the same name.
 */
export const salesOutBill4cld = {
  ...cloudBill('salesout'),
  getItemByClass: search('/accounts/{accountId}/users/{userId}/salesoutbilldetails'),
  checkOrder: put(`${bill}/users/{userId}`, { m: 'editAndCheck' }),
  uncheckOrder: put(`${bill}/users/{userId}`, { m: 'unCheck' }),
  copyOrder: put(bill, { userId: '{userId}', m: 'copy' }),
  scanCode: search('/accounts/{shopId}/users/{userId}/salesoutbilldetails/scancode'),
}

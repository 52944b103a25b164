import { approval, batchCheck } from './j4Bill'
import { del, get, put, search } from './rows'

// The capital H is the server's.
const resource = 'shopstraigHtOrderbills'
const bills = `/accounts/{shopId}/${resource}` as const
const bill = `${bills}/{billId}/users/{userId}` as const

export const shopStraightOrderBill = {
  ...approval(resource),
  getOrderListData: search(`${bills}/users/{userId}`),
  batchCheck: batchCheck(resource, { autoErrorMsg: false }),
  getOrderDetails: get(bill),
  saveOrder: put(bill, { userId: '{userId}', m: 'modify' }),
  /** Its failures are questions and alerts of the screen. */
  checkOrder: put(bill, { userId: '{userId}', m: 'editAndCheck' }, { autoErrorMsg: false }),
  uncheckOrder: put(bill, { m: 'unCheck' }),
  deleteOrder: del(bill),
  sendBill: put(bill, { m: 'sendBill' }),
  ediBackBill: put(bill, { m: 'ediBackBill', userId: '{userId}' }),
}

import { approval, batchCheck } from './j4Bill'
import { del, get, put, search } from './rows'

// The server spells it with a capital H.
const resource = 'shopstraigHtOrderbills'
const bills = `/accounts/{shopId}/${resource}` as const
const bill = `${bills}/{billId}/users/{userId}` as const

export const shopStraightOrderBill = {
  ...approval(resource),
  getOrderListData: search(`${bills}/users/{userId}`),
  batchCheck: batchCheck(resource, { autoErrorMsg: false }),
  getOrderDetails: get(bill),
  saveOrder: put(bill, { userId: '{userId}', m: 'modify' }),
  /** The screen itself shows failures, as questions or alerts. */
  checkOrder: put(bill, { userId: '{userId}', m: 'editAndCheck' }, { autoErrorMsg: false }),
  uncheckOrder: put(bill, { m: 'unCheck' }),
  deleteOrder: del(bill),
  sendBill: put(bill, { m: 'sendBill' }),
  ediBackBill: put(bill, { m: 'ediBackBill', userId: '{userId}' }),
}

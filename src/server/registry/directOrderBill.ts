import { approval, batchCheck } from './j4Bill'
import { del, get, put, search } from './rows'

const bills = '/accounts/{shopId}/directOrder'
const bill = `${bills}/{billId}/users/{userId}` as const

export const directOrderBill = {
  ...approval('directOrder'),
  getOrderListData: search(`${bills}/users/{userId}`),
  batchCheck: batchCheck('directOrder'),
  getOrderDetails: get(bill),
  saveOrder: put(bill, { m: 'modify' }),
  checkOrder: put(bill, { m: 'editAndCheck' }),
  uncheckOrder: put(bill, { m: 'unCheck' }),
  deleteOrder: del(bill),
  sendBill: put(bill, { m: 'sendBill' }),
  ediBackBill: put(bill, { m: 'ediBackBill' }),
}

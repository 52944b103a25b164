/*
 * Describes the operations on store orders, adding to the approval workflow.
 */
import { approval } from './j4Bill'
import { put, search } from './rows'

const bills = '/accounts/{shopId}/shoporders'
/**
 * This path names no user, so rows whose request must carry one add `userId` as a parameter. `as
 * const` lets the type system see `{billId}`.
 */
const bill = `${bills}/{billId}` as const

export const shopOrderBill = {
  ...approval('shoporders'),
  getMBDetailList4ModifyWorkDate: put(`${bills}/`, { m: 'getMBDetailList4ModifyWorkDate' }),
  getArrivalDate: search(`${bills}/orderPlanId/{orderPlanId}`),
  getDirectGoodsSupplier: search('/accounts/{accountId}/shoporders/users/{userId}', {
    m: 'getDirectGoodsSupplier',
  }),
  createPlanByOrder: put(bill, { userId: '{userId}', m: 'createPlanByOrder' }),
  getStoreAmount: put(bill, { m: 'getStoreAmount' }),
  updateArriveDate: put(bill, { userId: '{userId}', m: 'updateArriveDate' }),
}

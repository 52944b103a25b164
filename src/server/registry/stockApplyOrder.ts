/*
 * Describes the operations on stock requisitions, adding to the approval workflow.
 */
import { approval } from './j4Bill'
import { post, put, search } from './rows'

const bills = '/accounts/{shopId}/stockApplies'
const bill = `${bills}/{billId}` as const

/**
 * `reduceBill` starts from an empty list, so the caller's list isn't turned into an object keyed
 * by index.
 */
export const stockApplyOrder = {
  ...approval('stockApplies'),
  reduceBill: put(bill, { userId: '{userId}', m: 'reduceBill' }, { data: [] }),
  createPlanByOrder: put(bill, { userId: '{userId}', m: 'createPlanByOrder' }),
  refreshRightDefaultSupplier: post(`${bills}/users/{userId}`, { m: 'refreshRightDefaultSupplier' }),
  getMealsList: search(`${bills}/type/{type}`, { m: 'getMealsList' }, { autoErrorMsg: false }),
}

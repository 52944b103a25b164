/*
 * Describes the operations on purchase orders, adding to the approval workflow.
 */
import { approval } from './j4Bill'
import { put } from './rows'

/**
 * Ends at the bill, so `createPlanByOrder` passes the user as a parameter.
 */
const bill = '/accounts/{shopId}/stockOrder/{billId}'

export const stockOrderBill = {
  ...approval('stockOrder'),
  createPlanByOrder: put(bill, { userId: '{userId}', m: 'createPlanByOrder' }),
  /** Also sends price comparisons, by their id. */
  sendBillToSupplierMail: put(`${bill}/users/{userId}`, { m: 'sendBillToSupplierMail', userId: '{userId}' }),
}

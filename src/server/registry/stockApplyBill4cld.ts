/*
 * Adapts the shared cloud bill operations to requisitions.
 */
import { cloudBill } from './cloudBill'
import { put, search } from './rows'

const bills = '/accounts/{shopId}/applyBill'

// Requisitions have no second check.
const { checkAgain: _, unReCheck: __, ...shared } = cloudBill('applyBill')

/**
 * `getItemByClass` may be called without an organisation, or with an empty one; it then searches
 * the user's own.
 */
export const stockApplyBill4cld = {
  ...shared,
  getAccountListData: search(`${bills}/users/{userId}/centerInUsers`),
  getItemByClass: search('/accounts/{accountId|shopId}/applyBill/users/{userId}/centerInDetails'),
  copyOrder: put(`${bills}/{billId}/users/{userId}`, { userId: '{userId}', m: 'copyBill' }),
}

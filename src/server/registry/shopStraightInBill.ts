/*
 * Describes operations on straight receipts, for one bill or several.
 */
import { batchCheck } from './j4Bill'
import { get, put } from './rows'

const bills = '/accounts/{shopId}/shopstraightinbills'

/**
 * `checkOrder` sends the user in the query string because its path has no place for one.
 */
export const shopStraightInBill = {
  quickAccess: put(`${bills}/users/{userId}`, { m: 'quickAccess' }),
  getBill4MoneyIsZero: get(bills, { m: 'getBill4MoneyIsZero' }),
  checkOrder: put(`${bills}/{billId}`, { userId: '{userId}', m: 'editAndCheck' }),
  batchCheck: batchCheck('shopstraightinbills'),
}

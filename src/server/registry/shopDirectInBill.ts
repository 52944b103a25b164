/*
 * Describes the operations on direct receipts, adding to the approval workflow.
 */
import { approval } from './j4Bill'
import { del, put } from './rows'

const bills = '/accounts/{shopId}/shopdirectinbills'
/**
 * `as const` keeps the literal type, from which `{billId}` becomes a typed argument.
 */
const bill = `${bills}/{billId}/users/{userId}` as const

export const shopDirectInBill = {
  ...approval('shopdirectinbills'),
  quickAccess: put(`${bills}/users/{userId}`, { m: 'quickAccess' }),
  deleteOrder: del(bill),
  refreshAccounts: put(bill, { m: 'refreshAccounts' }),
}

import type { RequestFlags } from '../http'
import { put } from './rows'

/** The approval workflow of a bill. `refuseBill` expects the reason as `refuseReason` in its body. */
export function approval(resource: string) {
  const operate = (m: string) => put(`/accounts/{shopId}/${resource}/{billId}/users/{userId}`, { m })

  return {
    submitStoreBill: operate('submitStoreBill'),
    unSubmitStoreBill: operate('unSubmitStoreBill'),
    agreedBill: operate('agreedBill'),
    refuseBill: operate('refuseBill'),
  }
}

/** Audits several bills; the body is the list of their ids. */
export function batchCheck(resource: string, flags?: RequestFlags) {
  const check = put(`/accounts/{shopId}/${resource}/users/{userId}`, { m: 'batchCheck' }, flags)
  return (billIds: (string | number)[]) => ({ ...check(), data: billIds })
}

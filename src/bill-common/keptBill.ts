import type { RouteLocationRaw } from 'vue-router'
import { router } from '@/core/router'
import { store } from '@/core/state/store'

interface KeptBill {
  owner: string
  /** The route of the family's list, to which "back" leads. */
  list: string
  place: RouteLocationRaw
  content: object
}

/** The bill that was open when the sign-in expired. It never leaves the memory. */
let kept: KeptBill | undefined

/** The signed-in user, on the server of this moment. */
export const ownerOfBills = (): string => `${store.loginer.loginerId}@${store.netAddressX}`

export function keepBill(bill: KeptBill): void {
  kept = bill
}

/** What the user had left of the bill that the present screen shows, if it is the kept one. */
export function takeKeptBill(): object | undefined {
  const isHere = kept && router.resolve(kept.place).fullPath === router.currentRoute.value.fullPath
  if (!isHere || kept?.owner !== ownerOfBills()) return undefined
  const { content } = kept
  kept = undefined
  return content
}

/** After a sign-in: leads back to the bill that was open when the last one expired. Others never see it. */
export async function returnToKeptBill(): Promise<void> {
  if (kept?.owner !== ownerOfBills()) kept = undefined
  if (!kept) return
  const { list, place } = kept
  await router.push({ name: list })
  await router.push(place)
}

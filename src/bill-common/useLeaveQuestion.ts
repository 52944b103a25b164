import { useLeaveGuard } from '@/core/router'
import { runAction, showConfirm } from '@/ui/messages'
import { runSteps, type Step } from './actions'
import type { TypingLock } from './typingLock'
import type { AnyBill } from './useBillEditor'

export interface LeaveQuestion<Bill> {
  /** Whether leaving for the family's list would lose something. */
  applies: (bill: Bill) => boolean
  message: string
  /** Runs on "OK", which then stays, while "cancel" leaves. Without steps "OK" leaves and "cancel" stays. */
  instead?: Step<Bill>[]
}

const answersYes = (message: string) =>
  showConfirm({ message }).then(
    () => true,
    () => false,
  )

/** Holds the screen back while an amount is being typed, and asks on the way to the family's list. */
export function useLeaveQuestion<Bill extends AnyBill>(
  bill: Bill,
  lock: TypingLock,
  { applies, message, instead }: LeaveQuestion<Bill>,
): void {
  useLeaveGuard(async ({ name }) => {
    if (lock.refusesTap()) return false
    if (name !== bill.family.list || bill.isLeft || !applies(bill)) return true
    const agreed = await answersYes(message)
    if (!instead) return agreed
    if (agreed) void runAction(() => runSteps(bill, instead))
    return !agreed
  })
}

import { useLeaveGuard } from '@/core/router'
import { runAction, showConfirm, type Declined } from '@/ui/messages'
import { runSteps, type Step } from './actions'
import type { TypingLock } from './typingLock'
import type { AnyBill } from './useBillEditor'

export interface LeaveQuestion<Bill> {
  /** Whether leaving for the family's list would lose something. */
  applies: (bill: Bill) => boolean
  message: string
  /** Further lists that the user may come back to from here, past the family's own. */
  lists?: readonly string[]
  /**
   * Runs on "OK", which then stays, while "cancel" leaves. Without steps "OK" leaves and "cancel" stays.
   * Whoever puts the question away with the back key stays either way.
   */
  instead?: Step<Bill>[]
}

/** Holds the screen back while an amount is being typed, and asks on the way to the family's list. */
export function useLeaveQuestion<Bill extends AnyBill>(
  bill: Bill,
  lock: TypingLock,
  { applies, message, lists = [], instead }: LeaveQuestion<Bill>,
): void {
  async function askUser(): Promise<boolean> {
    try {
      await showConfirm({ message })
    } catch (declined) {
      return instead !== undefined && !(declined as Declined).byBackKey
    }
    if (instead) void runAction(() => runSteps(bill, instead, { isOffered: bill.isEditable }))
    return !instead
  }

  useLeaveGuard(({ name }) => {
    if (lock.refusesTap()) return false
    if (bill.stage === 'left' || bill.stage === 'awaited') return true
    const isInList = [bill.family.list, ...lists].includes(String(name))
    // A new bill may have been begun on the home screen.
    const losesLines = name === 'home' && !bill.id && bill.hasLines()
    return !(isInList ? applies(bill) : losesLines) || askUser()
  })
}

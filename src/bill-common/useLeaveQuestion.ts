import type { RouteLocationNormalized } from 'vue-router'
import { callTo, isCalled, isWayOut, useLeaveGuard } from '@/core/router'
import { letFocusGo } from '@/ui/kit/list'
import { runAction, showConfirm, type Stopped } from '@/ui/messages'
import { leave, runSteps, type Step } from './actions'
import { closePopups, closeQuestion } from '@/ui/popups/popups'
import type { TypingLock } from '@/ui/rows/typingLock'
import type { AnyBill } from './useBillEditor'

export interface LeaveQuestion<Bill> {
  /** Whether the family asks on the way to its list; where an edited bill would be lost, without it. */
  applies?: (bill: Bill) => boolean
  /** `closeQuestion` without it. */
  message?: string
  /** Further lists that the user may come back to from here, past the family's own. */
  lists?: readonly string[]
  /**
   * Runs on "OK", which then stays, while "cancel" leaves; whoever was called elsewhere goes there behind it. Without
   * steps "OK" leaves and "cancel" stays.
   * Whoever puts the question away with the back key stays either way.
   */
  instead?: Step<Bill>[]
}

/**
 * Holds the screen back while an amount is being typed, and ends the typing. Asks on the way to the family's list, and wherever else the
 * user goes back or is called to, when he would lose his work. The screen's own buttons lead on without a question.
 */
export function useLeaveQuestion<Bill extends AnyBill>(
  bill: Bill,
  lock: TypingLock,
  { applies, message = closeQuestion, lists = [], instead }: LeaveQuestion<Bill>,
): void {
  async function askUser(to: RouteLocationNormalized): Promise<boolean> {
    try {
      await showConfirm({ message })
    } catch (declined) {
      return instead !== undefined && !(declined as Stopped).byBackKey
    }
    if (!instead) return true
    const target = isCalled(to) ? to.fullPath : undefined
    const steps = target ? instead.filter((step) => step !== leave) : instead
    void runAction(async () => {
      await runSteps(bill, steps, { isOffered: bill.isEditable })
      if (target) await callTo(target)
    })
    return false
  }

  const losesWork = () => bill.isChanged() || (!bill.id && bill.hasLines())

  useLeaveGuard((to) => {
    if (bill.stage === 'left') return true
    if (lock.refusesTap()) {
      letFocusGo()
      return false
    }
    if (bill.stage === 'awaited') return true
    const isInList = [bill.family.list, ...lists].includes(String(to.name))
    // Who goes back elsewhere has come by a notification, or has begun a new bill on the home screen.
    const isAsked = isInList ? (applies?.(bill) ?? losesWork()) : isWayOut(to) && losesWork()
    if (!isAsked) return true
    return askUser(to).then((leaves) => {
      // What lies over the bill goes with it, and asks no question of its own.
      if (leaves) closePopups()
      return leaves
    })
  })
}

import type { RouteLocationNormalized } from 'vue-router'
import { isFromNotification, isWayOut, openFromNotification, useLeaveGuard } from '@/core/router'
import { letFocusGo } from '@/ui/kit/list'
import { runAction, showConfirm, type Stopped } from '@/ui/messages'
import { leave, runSteps, type Step } from './actions'
import { closePopups, closeQuestion } from '@/ui/popups/popups'
import type { TypingLock } from '@/ui/rows/typingLock'
import type { AnyBill } from './useBillEditor'

export interface LeaveQuestion<Bill> {
  /** Whether to ask on the way to the family's list; by default if something would be lost. */
  applies?: (bill: Bill) => boolean
  /** `closeQuestion` by default. */
  message?: string
  /** Further lists that may lie under this screen. */
  lists?: readonly string[]
  /**
   * Steps for "OK", which then stays on the screen, while "cancel" leaves. If a notification leads away, the
   * user goes there after the steps. Without steps "OK" leaves, and "cancel" stays. The back key always stays.
   */
  instead?: Step<Bill>[]
}

/**
 * Asks before the user leaves for the family's list, or loses changes by going back or by a notification. The
 * screen's own buttons ask nothing. While an amount is being typed, going back only ends the typing.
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
    const target = isFromNotification(to) ? to.fullPath : undefined
    const steps = target ? instead.filter((step) => step !== leave) : instead
    void runAction(async () => {
      await runSteps(bill, steps, { isOffered: () => bill.family.isStorable(bill.header) })
      if (target) await openFromNotification(target)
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
    // Other ways back lead to a notification's origin, or to the home screen where a new bill was begun.
    const isAsked = isInList ? (applies?.(bill) ?? losesWork()) : isWayOut(to) && losesWork()
    if (!isAsked) return true
    return askUser(to).then((leaves) => {
      // Closes the popups over the bill, which ask no question of their own.
      if (leaves) closePopups()
      return leaves
    })
  })
}

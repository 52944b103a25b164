import { onBeforeRouteLeave, onBeforeRouteUpdate, type RouteLocationNormalized } from 'vue-router'
import { holdsBack, isBackKey, router } from './router'

/**
 * Asks before a screen is left. Screen guards run before the global one, so this guard first closes an open
 * popup, without the question. The app can always open the sign-in screen.
 */
export function useLeaveGuard(
  mayLeave: (to: RouteLocationNormalized, from: RouteLocationNormalized) => boolean | Promise<boolean>,
): void {
  /** The user has agreed to leave, and the back navigation is being repeated. */
  let isAgreed = false

  function guard(to: RouteLocationNormalized, from: RouteLocationNormalized): boolean | Promise<boolean> {
    const wasAgreed = isAgreed
    isAgreed = false
    if (holdsBack(to, from)) return false
    if (wasAgreed || (to.path === '/login' && !isBackKey(to))) return true

    const answer = mayLeave(to, from)
    if (typeof answer === 'boolean' || !isBackKey(to)) return answer
    // The back key has already changed the address. Refusing restores it while the question is open;
    // otherwise a second press would go further back without a question.
    void answer.then((leaves) => {
      if (!leaves) return
      isAgreed = true
      router.back()
    })
    return false
  }
  onBeforeRouteLeave(guard)
  onBeforeRouteUpdate(guard)
}

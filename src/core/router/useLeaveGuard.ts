import { onBeforeRouteLeave, onBeforeRouteUpdate, type RouteLocationNormalized } from 'vue-router'
import { holdsBack, isBackKey, router } from './router'

/**
 * Asks before a screen is left. Screen guards run before the app's own, so what is open over the
 * screen is closed here first, without the question; the app's own way to the sign-in screen is always free.
 */
export function useLeaveGuard(
  mayLeave: (to: RouteLocationNormalized, from: RouteLocationNormalized) => boolean | Promise<boolean>,
): void {
  /** The user has agreed, and the way back is taken once more. */
  let isAgreed = false

  function guard(to: RouteLocationNormalized, from: RouteLocationNormalized): boolean | Promise<boolean> {
    const wasAgreed = isAgreed
    isAgreed = false
    if (holdsBack(to, from)) return false
    if (wasAgreed || (to.path === '/login' && !isBackKey(to))) return true

    const answer = mayLeave(to, from)
    if (typeof answer === 'boolean' || !isBackKey(to)) return answer
    // The address has left already. It must not stay so while the question is open: pressed again, the
    // back key would go on from there, past all questions.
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

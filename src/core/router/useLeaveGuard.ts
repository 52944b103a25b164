import { onBeforeRouteLeave, onBeforeRouteUpdate, type RouteLocationNormalized } from 'vue-router'
import { holdsBack } from './router'

/**
 * Asks before a screen is left. Screen guards run before the app's own, so what is open over the
 * screen is closed here first, without the question; the way to the sign-in screen is always free.
 */
export function useLeaveGuard(
  mayLeave: (to: RouteLocationNormalized, from: RouteLocationNormalized) => boolean | Promise<boolean>,
): void {
  const guard = (to: RouteLocationNormalized, from: RouteLocationNormalized) =>
    !holdsBack(to, from) && (to.path === '/login' || mayLeave(to, from))
  onBeforeRouteLeave(guard)
  onBeforeRouteUpdate(guard)
}

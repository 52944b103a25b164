import { onBeforeRouteLeave, onBeforeRouteUpdate, type RouteLocationNormalized } from 'vue-router'
import { closeTopmost } from './router'

/**
 * Asks before a screen is left. Screen guards run before the app's own, so what is open over the
 * screen is closed here first, without the question; the way to the sign-in screen is always free.
 */
export function useLeaveGuard(
  mayLeave: (to: RouteLocationNormalized, from: RouteLocationNormalized) => boolean | Promise<boolean>,
): void {
  const guard = (to: RouteLocationNormalized, from: RouteLocationNormalized) =>
    to.path === '/login' || (!closeTopmost(to, from) && mayLeave(to, from))
  onBeforeRouteLeave(guard)
  onBeforeRouteUpdate(guard)
}

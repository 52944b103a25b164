import { createRouter, createWebHashHistory, type RouteLocationNormalized } from 'vue-router'
import { $qyImagePreview, $qyPay } from '@/ui/messages'
import { hasShowComponet, hideComponet, resetHistoryArr } from '../state/popupStack'
import { store } from '../state/store'
import { routes } from './routes'

export const router = createRouter({ history: createWebHashHistory(), routes })

/** Closes what lies topmost over the screen; false when nothing does. */
export function closeTopmost(to: RouteLocationNormalized, from: RouteLocationNormalized): boolean {
  const overlay = [$qyPay, $qyImagePreview].find((service) => service.getVisiable())
  if (overlay) overlay.close()
  else if (hasShowComponet()) hideComponet(to, from)
  else return false
  return true
}

/** The back key, not a navigation that the app itself starts: the address has changed already. */
export const isBackKey = (to: RouteLocationNormalized) => router.options.history.location === to.fullPath

/**
 * What lies over the screen is closed before the screen is left, which is then refused: the router puts
 * the address back by itself. Only the way to the sign-in screen is free, as after a sign-out, while the
 * back key closes what is open wherever it would lead.
 */
export function holdsBack(to: RouteLocationNormalized, from: RouteLocationNormalized): boolean {
  return (to.path !== '/login' || isBackKey(to)) && closeTopmost(to, from)
}

router.beforeEach((to, from) => {
  // The back key leads past the sign-out, to the screens of the user before.
  if (to.path !== '/login' && !store.loginer.loginFlag) return { path: '/login', replace: true }
  return !holdsBack(to, from)
})

// Runs for refused navigations too, which leave what lay below the closed popup open.
router.afterEach((_to, _from, failure) => {
  // Also when the back key has only closed a popup: the pictures that it asked for may still be loading.
  $qyImagePreview.cancel()
  if (failure) return
  resetHistoryArr()
  $qyImagePreview.close()
  $qyPay.close()
})

import { createRouter, createWebHashHistory, type RouteLocationNormalized } from 'vue-router'
import { $qyImagePreview, $qyPay } from '@/ui/messages'
import { hasShowComponet, hideComponet, resetHistoryArr } from '../state/popupStack'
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

/**
 * The back key arrives as a navigation to the previous screen. It closes what is open first, and a
 * refused navigation is enough: the router puts the address back by itself. Nothing holds back the
 * way to the sign-in screen.
 */
router.beforeEach((to, from) => to.path === '/login' || !closeTopmost(to, from))

// Runs for refused navigations too, which leave the popups below the closed one open.
router.afterEach((_to, _from, failure) => {
  if (!failure) resetHistoryArr()
})

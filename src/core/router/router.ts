import { ref, shallowRef, watch } from 'vue'
import {
  createRouter,
  createWebHashHistory,
  isNavigationFailure,
  NavigationFailureType,
  type LocationQueryRaw,
  type RouteLocationNormalized,
  type RouteLocationNormalizedLoaded,
  type RouteLocationRaw,
} from 'vue-router'
import { $qyImagePreview, $qyLoading, $qyNotify, $qyPay, $qyToast, isAsking, showAlert } from '@/ui/messages'
import {
  getHistoryArr,
  hasShowComponet,
  hideComponet,
  pushHistoryArr,
  resetHistoryArr,
  type PopupEntry,
} from '../state/popupStack'
import { isSending } from '../state/sending'
import { store } from '../state/store'
import { routes } from './routes'

const home = '/main/home'
export const router = createRouter({ history: createWebHashHistory(), routes })

interface WaitingScreen {
  owner: string
  route: RouteLocationNormalizedLoaded
  popups: PopupEntry[]
}

/**
 * The screen that was open when the sign-in expired. It stays as it is, with all that lies over it, but out of sight,
 * until its user has signed in again. Others never see it.
 */
export const waitingScreen = shallowRef<WaitingScreen>()
/** Changes when somebody else has signed in: nothing may be left of the screens until then. */
export const screensKey = ref(0)

/** Tells users apart, also those of different servers. */
export const signedIn = (): string => `${store.loginer.loginerId}@${store.netAddressX}`

/** Closes what lies topmost over the screen; false when nothing does. */
function closeTopmost(to: RouteLocationNormalized, from: RouteLocationNormalized): boolean {
  const overlay = [$qyPay, $qyImagePreview].find((service) => service.getVisiable())
  if (overlay) overlay.close()
  else if (hasShowComponet()) hideComponet(to, from)
  else return false
  return true
}

/** The back key, not a navigation that the app itself starts: the address has changed already. */
export const isBackKey = (to: RouteLocationNormalized) => router.options.history.location === to.fullPath

/** Where a notification is leading the user, and how many have. */
const calls = { count: 0, target: undefined as string | undefined }
export const isCalled = (to: RouteLocationNormalized): boolean => to.fullPath === calls.target

const pause = () => new Promise((resolve) => setTimeout(resolve, 100))
let isScreenLoading = false
/** The app works, leads the user on, or waits for his answer. */
const isOccupied = () => isSending() || isScreenLoading || $qyLoading.isShown() || isAsking()

/**
 * Waits while the server changes something, and until the user has read what came of it and has been led on. Between two
 * steps of an action nothing may happen for a moment: it has ended when that lasts.
 */
async function untilSent(): Promise<void> {
  if (!isSending()) return
  do {
    while (isOccupied()) await pause()
    await $qyToast.isOver()
    await pause()
  } while (isOccupied())
}

const recalls = ref(0)
/** For a screen: has something done when its user is called to it while he is there, such as by a notification. */
export const onRecall = (done: () => void): void => void watch(recalls, done)

/**
 * Goes where the user is called to, such as by a notification. What lies over the screen is left with it, and none of
 * that before the user has agreed to lose his work.
 */
export async function callTo(location: RouteLocationRaw): Promise<void> {
  const count = ++calls.count
  await untilSent()
  // Of several notifications that were tapped meanwhile the last one counts.
  if (count !== calls.count) return
  const dialog = getHistoryArr().find(({ outlivesScreen }) => outlivesScreen)
  // An amount that is being typed holds the screen, until the field is left as by a tap elsewhere.
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  const target = (calls.target = router.resolve(location).fullPath)
  try {
    const failure = await router.push(location)
    if (isNavigationFailure(failure, NavigationFailureType.duplicated)) recalls.value++
    // The dialog was about the screen that has been left.
    if (!failure && dialog && getHistoryArr().includes(dialog)) dialog.close()
  } finally {
    // Another call may have begun since.
    if (calls.target === target) calls.target = undefined
  }
}

/** The user goes back or is called away; all other ways are those of the screen's own buttons. */
export const isWayOut = (to: RouteLocationNormalized): boolean => isCalled(to) || isBackKey(to)

/**
 * What lies over the screen is closed before the screen is left, which is then refused: the router puts
 * the address back by itself. Only the way to the sign-in screen is free, as after a sign-out, while the
 * back key closes what is open wherever it would lead. It waits for the server as all taps do: whoever was elsewhere
 * by then could send the same again.
 */
export function holdsBack(to: RouteLocationNormalized, from: RouteLocationNormalized): boolean {
  if (isWayOut(to) && isSending()) return true
  const isFree = isCalled(to) || to.path === '/login'
  return (!isFree || isBackKey(to)) && closeTopmost(to, from)
}

/** The screen was open under another user: the back key leads past the sign-in, to all that was before. */
function isOthers(to: RouteLocationNormalized): boolean {
  const { owner = signedIn() } = router.options.history.state
  return isBackKey(to) && owner !== signedIn()
}

router.beforeEach((to, from) => {
  isScreenLoading = true
  const waiting = waitingScreen.value
  const { loginFlag } = store.loginer
  if (to.path === '/login') {
    // Whoever is signed in goes back no further than home.
    return !holdsBack(to, from) && !(loginFlag && from.path === home && isBackKey(to))
  }
  if (!loginFlag || isOthers(to)) return waiting ? false : { path: '/login', replace: true }

  if (waiting?.owner === signedIn() && to.fullPath !== waiting.route.fullPath) {
    // The sign-in leads home. Whoever is impatient, and tries another way before, loses nothing.
    if (to.path !== home) return false
    return { path: waiting.route.path, query: waiting.route.query, replace: true }
  }
  return !holdsBack(to, from)
})

/** The same screen, before and after a sign-in that had expired. */
const formerRoutes = new WeakMap<RouteLocationNormalized, RouteLocationNormalized>()
/** The screen that the user is on: another one each time that it is opened. */
export function currentScreen(): RouteLocationNormalized {
  const route = waitingScreen.value?.route ?? router.currentRoute.value
  return formerRoutes.get(route) ?? route
}

/** Puts what the screen shows by now into its address, for those who load the page again. The screen stays. */
export function readdress(query: LocationQueryRaw): void {
  const { path, query: now } = router.currentRoute.value
  router.options.history.replace(router.resolve({ path, query: { ...now, ...query } }).fullPath)
}

const leavers: (() => void)[] = []
/** Has something done each time that the user goes on to another screen. */
export const onScreenLeft = (done: () => void): void => void leavers.push(done)

const returns = ref(0)
/**
 * For what belongs to a screen: has something done when the screen is back after its user has signed in again. What
 * waited for an answer until then has failed with `SignedOut`.
 */
export const onReturn = (done: () => void): void => void watch(returns, done)

/** Bills, and lists with what is ticked in them; all else can be opened again. */
const isWorthWaiting = ({ meta }: RouteLocationNormalized) => Boolean(meta.holdsWork || meta.keepAlive)

// Runs for refused navigations too, which leave what lay below the closed popup open.
router.afterEach((to, from, failure) => {
  isScreenLoading = false
  // Also when the back key has only closed a popup: the pictures that it asked for may still be loading.
  $qyImagePreview.cancel()
  if (failure) return
  // A call whose question gave way to an alert never ends by itself.
  calls.target = undefined

  router.options.history.replace(to.fullPath, { owner: signedIn() })

  const waiting = waitingScreen.value
  if (waiting?.owner === signedIn() && to.fullPath === waiting.route.fullPath) {
    formerRoutes.set(to, currentScreen())
    pushHistoryArr(...waiting.popups)
    waitingScreen.value = undefined
    returns.value++
    return
  }

  const popups = resetHistoryArr()
  $qyImagePreview.close()
  $qyPay.close()
  if (to.path === '/login') {
    $qyNotify.close()
    $qyToast.close()
  }
  // A sign-out forgets who was signed in.
  const isExpired = to.path === '/login' && !store.loginer.loginFlag && store.loginer.loginerId
  if (isExpired && isWorthWaiting(from)) {
    waitingScreen.value = { owner: signedIn(), route: from, popups }
    return
  }
  if (waiting) screensKey.value++
  waitingScreen.value = undefined
  for (const done of leavers) done()
})

// The code of a screen couldn't be fetched: without a message the tap would seem to do nothing.
router.onError(() => {
  isScreenLoading = false
  void showAlert({ message: '请求失败！' })
})

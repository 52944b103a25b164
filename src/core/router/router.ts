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
 * The screen that was open when the sign-in expired. It stays hidden, popups included, until the same user
 * signs in again; other users never see it.
 */
export const waitingScreen = shallowRef<WaitingScreen>()
/** Changes when another user signs in, which discards the previous user's screens. */
export const screensKey = ref(0)

/** Identifies the user, together with the server. */
export const signedIn = (): string => `${store.loginer.loginerId}@${store.netAddressX}`

/** Closes the topmost popup or overlay; returns false if none is open. */
function closeTopmost(to: RouteLocationNormalized, from: RouteLocationNormalized): boolean {
  const overlay = [$qyPay, $qyImagePreview].find((service) => service.getVisiable())
  if (overlay) overlay.close()
  else if (hasShowComponet()) hideComponet(to, from)
  else return false
  return true
}

/** Whether the back key caused the navigation: only then has the address changed already. */
export const isBackKey = (to: RouteLocationNormalized) => router.options.history.location === to.fullPath

/** The address that a notification is opening, and the number of notifications opened so far. */
const notified = { count: 0, target: undefined as string | undefined }
export const isFromNotification = (to: RouteLocationNormalized): boolean => to.fullPath === notified.target

const pause = () => new Promise((resolve) => setTimeout(resolve, 100))
let isScreenLoading = false
/** Whether the app is working, changing screens, or waiting for the user's answer. */
const isOccupied = () => isSending() || isScreenLoading || $qyLoading.isShown() || isAsking()

/**
 * Waits until the current action is over: the server has answered, and the user has read the
 * message and reached the next screen. There can be short gaps between the steps of an action, so
 * a quiet moment must last.
 */
export async function untilIdle(): Promise<void> {
  do {
    while (isOccupied()) await pause()
    await $qyToast.isOver()
    await pause()
  } while (isOccupied())
}

async function untilSent(): Promise<void> {
  if (isSending()) await untilIdle()
}

const repeats = ref(0)
/** Runs `done` when a notification leads to the screen that is already open. */
export const onNotifiedAgain = (done: () => void): void => void watch(repeats, done)

/**
 * Opens the screen that a notification points to. Popups close with the current screen, once the user has
 * agreed to lose unsaved work.
 */
export async function openFromNotification(location: RouteLocationRaw): Promise<void> {
  const count = ++notified.count
  await untilSent()
  // If several notifications were tapped meanwhile, only the last one counts.
  if (count !== notified.count) return
  const dialog = getHistoryArr().find(({ outlivesScreen }) => outlivesScreen)
  // A focused amount field blocks leaving the screen, so it loses the focus first, as on a tap elsewhere.
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  const target = (notified.target = router.resolve(location).fullPath)
  try {
    const failure = await router.push(location)
    if (isNavigationFailure(failure, NavigationFailureType.duplicated)) repeats.value++
    // The dialog belonged to the screen that was just left.
    if (!failure && dialog && getHistoryArr().includes(dialog)) dialog.close()
  } finally {
    // The user may have tapped another notification since.
    if (notified.target === target) notified.target = undefined
  }
}

/** Whether the user goes back or follows a notification, rather than using a button of the screen. */
export const isWayOut = (to: RouteLocationNormalized): boolean => isFromNotification(to) || isBackKey(to)

/**
 * Refuses to leave a screen while a popup is open, and closes the popup instead; the router restores the
 * address. The sign-in screen can always be opened, as after a sign-out, but the back key closes a popup
 * first even there. Going back is also refused while a request is changing data: from another screen the user
 * could send the same change again.
 */
export function holdsBack(to: RouteLocationNormalized, from: RouteLocationNormalized): boolean {
  if (isWayOut(to) && isSending()) return true
  const isFree = isFromNotification(to) || to.path === '/login'
  return (!isFree || isBackKey(to)) && closeTopmost(to, from)
}

/** Whether the history entry belongs to another user: the back key can lead past the sign-in screen. */
function belongsToAnother(to: RouteLocationNormalized): boolean {
  const { owner = signedIn() } = router.options.history.state
  return isBackKey(to) && owner !== signedIn()
}

router.beforeEach((to, from) => {
  isScreenLoading = true
  const waiting = waitingScreen.value
  const { loginFlag } = store.loginer
  if (to.path === '/login') {
    // A signed-in user can't go back past the home screen.
    return !holdsBack(to, from) && !(loginFlag && from.path === home && isBackKey(to))
  }
  if (!loginFlag || belongsToAnother(to)) {
    // On the sign-in screen, too, the back key only closes what is open.
    if (isBackKey(to) && holdsBack(to, from)) return false
    return waiting ? false : { path: '/login', replace: true }
  }

  if (waiting?.owner === signedIn() && to.fullPath !== waiting.route.fullPath) {
    // The sign-in opens home, and from there the waiting screen comes back. Any other navigation before that
    // is refused, so that the screen isn't lost.
    if (to.path !== home) return false
    return { path: waiting.route.path, query: waiting.route.query, replace: true }
  }
  return !holdsBack(to, from)
})

/** Maps the route of a restored screen to its route before the sign-in expired. */
const formerRoutes = new WeakMap<RouteLocationNormalized, RouteLocationNormalized>()
/** Identifies the screen that the user is on; a new object each time a screen is opened. */
export function currentScreen(): RouteLocationNormalized {
  const route = waitingScreen.value?.route ?? router.currentRoute.value
  return formerRoutes.get(route) ?? route
}

/** Updates the query in the address, for reloads of the page. The screen stays open. */
export function updateQuery(query: LocationQueryRaw): void {
  const { path, query: now } = router.currentRoute.value
  router.options.history.replace(router.resolve({ path, query: { ...now, ...query } }).fullPath)
}

const leavers: (() => void)[] = []
/** Runs `done` each time the user moves on to another screen. */
export const onScreenLeft = (done: () => void): void => void leavers.push(done)

const returns = ref(0)
/**
 * Runs `done` when a screen comes back after its user has signed in again. Requests that were pending when the
 * sign-in expired have failed with `SignedOut`.
 */
export const onReturn = (done: () => void): void => void watch(returns, done)

/** Bills, and lists with their ticked rows, wait for their user; other screens are simply opened again. */
const isWorthWaiting = ({ meta }: RouteLocationNormalized) => Boolean(meta.holdsWork || meta.keepAlive)

// Vue Router calls this for refused navigations too: after one of these, the remaining popups stay open.
router.afterEach((to, from, failure) => {
  isScreenLoading = false
  // Cancelled even if the back key only closed a popup: pictures that the popup
  // requested may still be loading.
  $qyImagePreview.cancel()
  if (failure) return
  // If an alert replaced the question before leaving, `openFromNotification` never gets to reset its target.
  notified.target = undefined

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
  // A sign-out clears the user's id; an expired sign-in keeps it.
  const isExpired = to.path === '/login' && !store.loginer.loginFlag && store.loginer.loginerId
  if (isExpired && isWorthWaiting(from)) {
    waitingScreen.value = { owner: signedIn(), route: from, popups }
    return
  }
  if (waiting) screensKey.value++
  waitingScreen.value = undefined
  for (const done of leavers) done()
})

// The code of a screen couldn't be loaded: without a message the tap would seem to do nothing.
router.onError(() => {
  isScreenLoading = false
  void showAlert({ message: '请求失败！' })
})

import { onActivated, onDeactivated, onMounted, onUnmounted } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { isWayOut, onReturn, router } from '@/core/router'

/** Where the user was before the present screen. */
let previous: RouteLocationNormalized | undefined
/** The user has gone back last, or was called away: he has opened nothing himself. */
let hasLeft = false
router.beforeEach((to) => void (hasLeft = isWayOut(to)))
router.afterEach((_to, from, failure) => {
  if (!failure) previous = from
})

/** Lists that may lack a bill: one was sent to the server, and nobody knows yet what has become of it. */
const outdated = new Set<string>()
export const markOutdated = (list: string): void => void outdated.add(list)

interface KeptList {
  /** The list's route, where bills are made that it shows. */
  name?: string
  /** The list is entered anew. */
  fromHome: () => void
  /** A bill of the list may have changed. */
  fromDetails: () => void
  /** The screen on which that may have happened, whichever others the user comes back by. */
  details: string
  /** Something is ticked, which a new reading would lose. */
  hasTicks: () => boolean
}

/**
 * What a list does when it is entered; coming from any other screen a kept one stays as it was left. The
 * first time it has nothing to keep, and neither has a list that isn't kept. Without ticks it is read again when its
 * user has signed in anew: that may have taken a night.
 */
export function useKeptList({ name, fromHome, fromDetails, details, hasTicks }: KeptList): void {
  let isNew = true
  let isShown = true
  let hasSeenDetails = false
  let wasCalledAway = false
  onUnmounted(
    router.afterEach((to, _from, failure) => {
      if (failure) return
      if (to.name === details) hasSeenDetails = true
      if (isShown) wasCalledAway = hasLeft
    }),
  )
  onMounted(fromHome)
  onDeactivated(() => (isShown = false))
  onReturn(() => isShown && !hasTicks() && fromDetails())
  onActivated(() => {
    isShown = true
    // A notification has led away from the ticks, and the user comes back to them.
    if (wasCalledAway && hasLeft && hasTicks()) return
    const isOutdated = outdated.delete(name ?? '') || hasSeenDetails
    hasSeenDetails = false
    // A kept list is activated as soon as it is mounted.
    if (isNew) isNew = false
    else if (!previous || previous.path === '/' || previous.path === '/main/home') fromHome()
    else if (isOutdated) fromDetails()
  })
}

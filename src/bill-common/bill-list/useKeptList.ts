import { onActivated, onMounted, onUnmounted } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { isWayOut, onReturn, router } from '@/core/router'

type ScreenName = RouteLocationNormalized['name']

/** The last navigation went back, or to where the user was called: he has opened nothing himself. */
let wasWayOut = false
router.beforeEach((to) => void (wasWayOut = isWayOut(to)))

/** Lists that may lack a bill: one was sent to the server, and nobody knows yet what has become of it. */
const outdated = new Set<ScreenName>()
export const markOutdated = (list: string): void => void outdated.add(list)

interface KeptList {
  /** The screen on which a row of the list may change, whichever others the user comes back by. */
  details: string
  /** Something is ticked, which a new reading would lose. */
  hasTicks: () => boolean
  /** The list begins anew, without the filters of the last visit. */
  begin: () => void
  /** Rows of the list may have changed. */
  readAgain: () => void
}

/** What has happened since the list was read last. */
interface Absence {
  /** The screens that the user has been on, in this order. */
  screens: ScreenName[]
  /** He went back from the list, or was called away from it. */
  wasInterrupted: boolean
}

const noAbsence = (): Absence => ({ screens: [], wasInterrupted: false })

/**
 * Reads a list when its screen is entered: anew from the home screen, again after a bill, and not at all from elsewhere.
 * A list without ticks is also read again when its user has signed in anew: that may have taken a night.
 */
export function useKeptList({ details, hasTicks, begin, readAgain }: KeptList): void {
  const list = router.currentRoute.value.name
  let absence = noAbsence()

  onUnmounted(
    router.afterEach((to, from, failure) => {
      if (failure || to.name === list) return
      if (from.name === list) absence.wasInterrupted = wasWayOut
      absence.screens.push(to.name)
    }),
  )

  function enter(): void {
    const { screens, wasInterrupted } = absence
    // The user comes back to the ticks that a notification has led him away from.
    if (wasInterrupted && wasWayOut && hasTicks()) return
    absence = noAbsence()
    const lacksBills = outdated.delete(list)
    if (screens.at(-1) === 'home') begin()
    else if (lacksBills || screens.includes(details)) readAgain()
  }

  onMounted(() => {
    outdated.delete(list)
    begin()
  })
  onActivated(enter)
  onReturn(() => router.currentRoute.value.name === list && !hasTicks() && readAgain())
}

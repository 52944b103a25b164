import { onActivated, onMounted, onUnmounted } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { isWayOut, onReturn, router } from '@/core/router'

type ScreenName = RouteLocationNormalized['name']

/** Whether the last navigation went back, or followed a notification: the user has opened nothing himself. */
let wasWayOut = false
router.beforeEach((to) => void (wasWayOut = isWayOut(to)))

/** Lists that may lack a bill: it was sent, but the answer was lost. */
const outdated = new Set<ScreenName>()
export const markOutdated = (list: string): void => void outdated.add(list)

interface KeptList {
  /** The screen on which a row may change, whichever way the user comes back from there. */
  details: string
  /** Whether rows are ticked, which a new reading would lose. */
  hasTicks: () => boolean
  /** Starts the list anew, without the filters of the last visit. */
  begin: () => void
  /** Reads the list again, since rows may have changed. */
  readAgain: () => void
}

/** The user's way since the list was last read. */
interface Absence {
  /** The screens that he has visited, in this order. */
  screens: ScreenName[]
  /** Whether he went back from the list, or was called away from it. */
  wasInterrupted: boolean
}

const noAbsence = (): Absence => ({ screens: [], wasInterrupted: false })

/**
 * Reads a list when its screen opens: anew after the home screen, again after a bill, and not at all after other
 * screens. A list without ticks is also read again when the user has signed in anew, maybe the next morning.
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
    // A user whom a notification has led away from the list finds his ticks again.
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

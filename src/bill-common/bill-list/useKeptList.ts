import { onActivated, onMounted } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { router } from '@/core/router'

/** Where the user was before the present screen. */
let previous: RouteLocationNormalized | undefined
router.afterEach((_to, from, failure) => {
  if (!failure) previous = from
})

interface KeptList {
  /** The list is entered anew. */
  fromHome: () => void
  /** A bill of the list may have changed. */
  fromDetails: () => void
  /** The screens on which that may have happened. */
  details: readonly string[]
}

/**
 * What a list does when it is entered; coming from any other screen a kept one stays as it was left. The
 * first time it has nothing to keep, and neither has a list that isn't kept.
 */
export function useKeptList({ fromHome, fromDetails, details }: KeptList): void {
  let isNew = true
  onMounted(fromHome)
  onActivated(() => {
    // A kept list is activated as soon as it is mounted.
    if (isNew) isNew = false
    else if (!previous || previous.path === '/' || previous.path === '/main/home') fromHome()
    else if (details.includes(String(previous.name))) fromDetails()
  })
}

import { onActivated } from 'vue'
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
  details: string
}

/**
 * What a kept list does when it is entered; coming from any other screen it stays as it was left. The
 * first time it has nothing to keep.
 */
export function useKeptList({ fromHome, fromDetails, details }: KeptList): void {
  let isNew = true
  onActivated(() => {
    if (isNew || !previous || previous.path === '/' || previous.path === '/main/home') fromHome()
    else if (previous.name === details) fromDetails()
    isNew = false
  })
}

import { readonly, ref } from 'vue'
import { START_LOCATION } from 'vue-router'
import { router } from '@/core/router'

const transitionName = ref('page-next')
const pathStack: string[] = []

/**
 * Going on slides in from the right; coming back to the previous path slides in from the left. The first
 * screen just stands there: nobody waits for it longer than it takes to load.
 */
router.afterEach((to, from, failure) => {
  if (failure || from === START_LOCATION) return
  if (pathStack.at(-1) === to.path) {
    pathStack.pop()
    transitionName.value = 'page-fade-in-left'
  } else {
    pathStack.push(from.path)
    transitionName.value = 'page-fade-in-right'
  }
})

export const useTransitionName = () => readonly(transitionName)

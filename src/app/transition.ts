import { readonly, ref } from 'vue'
import { START_LOCATION } from 'vue-router'
import { router } from '@/core/router'

const transitionName = ref('page-next')
const pathStack: string[] = []

/**
 * Screens slide in from the right, or from the left when the user returns to the previous path. The first
 * screen appears without a slide, to save time.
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

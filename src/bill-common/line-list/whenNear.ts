/** How far outside the view an element already counts as near: more than a quick swipe's way. */
const MARGIN = '800px'

const waiting = new WeakMap<Element, () => void>()
let observer: IntersectionObserver | undefined

function watchAll(): IntersectionObserver {
  return new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting } of entries) {
        if (!isIntersecting) continue
        observer?.unobserve(target)
        waiting.get(target)?.()
        waiting.delete(target)
      }
    },
    // The lines scroll inside the page, where only the second margin counts; older web views lack it.
    { rootMargin: MARGIN, scrollMargin: MARGIN },
  )
}

/** Calls back once, when the element comes near the view. Gives the function that stops waiting. */
export function whenNear(element: Element, callback: () => void): () => void {
  observer ??= watchAll()
  waiting.set(element, callback)
  observer.observe(element)
  return () => observer?.unobserve(element)
}

import { scrollContainer } from '@/core/pure/scrolling'

interface Visit {
  isNear: boolean
  /** As it stands on the page, in pixels. */
  height: number
}

const reports = new WeakMap<Element, (visit: Visit) => void>()
/** By what scrolls, then by distance. */
const observers = new WeakMap<Element, Map<number, IntersectionObserver>>()

/** What a folding group hides is no further away. */
const isBeside = ({ top, bottom }: DOMRectReadOnly, view: DOMRectReadOnly | null) =>
  view !== null && bottom >= view.top && top <= view.bottom

const watchAll = (root: Element | undefined, distance: number) =>
  new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting, boundingClientRect, rootBounds } of entries) {
        const { height } = boundingClientRect
        // Without a height it is out of the page: folded away, or on a screen that waits.
        if (!isIntersecting && !height) continue
        reports.get(target)?.({ isNear: isIntersecting || isBeside(boundingClientRect, rootBounds), height })
      }
    },
    { root, rootMargin: `${distance}px 0px` },
  )

/**
 * Reports whenever an element comes within a distance of the view, in pixels, or leaves it. Gives the function that
 * ends it.
 */
export function watchNear(element: Element, distance: number, report: (visit: Visit) => void): () => void {
  const scroller = scrollContainer(element)
  const place = scroller ?? document.body
  const known = observers.get(place) ?? new Map<number, IntersectionObserver>()
  const observer = known.get(distance) ?? watchAll(scroller, distance)
  observers.set(place, known.set(distance, observer))
  reports.set(element, report)
  observer.observe(element)
  return () => observer.unobserve(element)
}

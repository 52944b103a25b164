import { scrollContainer } from '@/core/pure/scrolling'

interface Visit {
  isNear: boolean
  /** Height on the page, in pixels. */
  height: number
}

const reports = new WeakMap<Element, (visit: Visit) => void>()
/** The observers of a scrolling element, by distance. */
const observers = new WeakMap<Element, Map<number, IntersectionObserver>>()

/** Whether an element is near the view, but hidden by a folding group. */
const isBeside = ({ top, bottom }: DOMRectReadOnly, view: DOMRectReadOnly | null) =>
  view !== null && bottom >= view.top && top <= view.bottom

const watchAll = (root: Element | undefined, distance: number) =>
  new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting, boundingClientRect, rootBounds } of entries) {
        const { height } = boundingClientRect
        // Elements without a height are off the page: in a folded group, or on a screen in the background.
        if (!isIntersecting && !height) continue
        reports.get(target)?.({ isNear: isIntersecting || isBeside(boundingClientRect, rootBounds), height })
      }
    },
    { root, rootMargin: `${distance}px 0px` },
  )

/**
 * Reports when an element comes within `distance` pixels of the view, and when it leaves. Returns the function
 * that stops the reports.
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

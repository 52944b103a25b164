interface ScrollTarget {
  $el?: Element
  offsetTop?: number
  /** Pixels per frame. */
  distance?: number
}

const wantsLessMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches

/** Scrolls to `offsetTop` frame by frame, or at once if the phone is set to reduce motion. */
export function scrollTopW({
  $el = document.documentElement,
  offsetTop = 0,
  distance = 100,
}: ScrollTarget = {}): void {
  if (wantsLessMotion()) {
    $el.scrollTop = offsetTop
    return
  }
  // Counts the position instead of reading it back: an element that can't scroll that far would never finish.
  let position = $el.scrollTop
  const step = () => {
    if (position < offsetTop) position += distance
    else if (position > offsetTop + distance) position -= distance
    else {
      $el.scrollTop = offsetTop
      return
    }
    $el.scrollTop = position
    requestAnimationFrame(step)
  }
  requestAnimationFrame(step)
}

/** Returns the closest element around the given one that scrolls; undefined if that is the page itself. */
export function scrollContainer(element: Element): Element | undefined {
  const outside = [document.documentElement, document.body]
  for (let at: Element | null = element; at && !outside.includes(at as HTMLElement); at = at.parentElement) {
    if (['scroll', 'auto'].includes(getComputedStyle(at).overflowY)) return at
  }
  return undefined
}

/** Scrolls the container until the element is at its top. */
export function doScrollTop(element: HTMLElement, distance = 20): void {
  const $el = scrollContainer(element)
  if ($el) scrollTopW({ $el, offsetTop: element.offsetTop, distance })
}

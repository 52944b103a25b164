interface ScrollTarget {
  $el?: Element
  offsetTop?: number
  /** Pixels for each frame. */
  distance?: number
}

const wantsLessMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches

/** Scrolls the element to `offsetTop`, frame by frame; at once for users who have asked their phone for less motion. */
export function scrollTopW({
  $el = document.documentElement,
  offsetTop = 0,
  distance = 100,
}: ScrollTarget = {}): void {
  if (wantsLessMotion()) {
    $el.scrollTop = offsetTop
    return
  }
  // Tracked, not read back: an element that cannot scroll that far still comes to an end.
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

/** The element that scrolls what is around the given one; none when that is the page. */
export function scrollContainer(element: Element): Element | undefined {
  const outside = [document.documentElement, document.body]
  for (let at: Element | null = element; at && !outside.includes(at as HTMLElement); at = at.parentElement) {
    if (['scroll', 'auto'].includes(getComputedStyle(at).overflowY)) return at
  }
  return undefined
}

/** Scrolls the container around the element until the element is at its top. */
export function doScrollTop(element: HTMLElement, distance = 20): void {
  const $el = scrollContainer(element)
  if ($el) scrollTopW({ $el, offsetTop: element.offsetTop, distance })
}

import { $qyUtils } from '@/core/state/utils'

const isTyping = () => document.activeElement?.matches('input, textarea')

/**
 * Handles the on-screen keyboard, which resizes the page. iPhones keep the page's height; all phones scroll
 * the focused field into view, but not when the keyboard closes: the user may have scrolled on since. After a
 * rotation, the new height is only measured once the keyboard is closed.
 */
export function fixIosResize(): void {
  const { body } = document
  let { clientWidth: width, clientHeight: height } = body

  function keepHeight(): void {
    const isTurned = body.clientWidth !== width
    if (isTurned) body.style.height = ''
    if (isTurned && !isTyping()) ({ clientWidth: width, clientHeight: height } = body)
    if (body.clientWidth === width) body.style.height = `${height}px`
  }

  let before = { width: innerWidth, height: innerHeight }
  window.addEventListener('resize', () => {
    if ($qyUtils.platformIs().iPhone) keepHeight()
    const { innerWidth: width, innerHeight: height } = window
    const isClosing = width === before.width && height > before.height
    before = { width, height }
    if (isClosing) return
    setTimeout(() => isTyping() && document.activeElement?.scrollIntoView({ block: 'nearest' }), 100)
  })
}

declare global {
  interface Promise<T> {
    /**
     * Runs after success with (value) and after failure with (undefined, error), and resolves with the
     * callback's result.
     */
    always<R>(callback: (value?: T, error?: unknown) => R): Promise<Awaited<R>>
  }
}

export function addAlways(): void {
  if ('always' in Promise.prototype) return
  Object.defineProperty(Promise.prototype, 'always', {
    configurable: true,
    writable: true,
    value<T, R>(this: Promise<T>, callback: (value?: T, error?: unknown) => R) {
      return this.then(
        (value) => callback(value),
        (error: unknown) => callback(undefined, error),
      )
    },
  })
}

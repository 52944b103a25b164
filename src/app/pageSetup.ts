import { $qyUtils } from '@/core/state/utils'

const isTyping = () => document.activeElement?.matches('input, textarea')

/**
 * The on-screen keyboard resizes the page: on an iPhone the page keeps its height, and everywhere the
 * field being typed in stays visible. A phone that is turned has another height, known when no keyboard is up.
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

  window.addEventListener('resize', () => {
    if ($qyUtils.platformIs().iPhone) keepHeight()
    setTimeout(() => document.activeElement?.scrollIntoView({ block: 'nearest' }), 100)
  })
}

declare global {
  interface Promise<T> {
    /** Runs when the promise has settled, with (value) or (undefined, error), and succeeds with what it returns. */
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

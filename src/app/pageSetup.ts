import { $qyUtils } from '@/core/state/utils'

/**
 * The on-screen keyboard resizes the page: on an iPhone the page keeps its height, and everywhere the
 * field being typed in stays visible.
 */
export function fixIosResize(): void {
  const height = document.body.clientHeight
  window.addEventListener('resize', () => {
    if ($qyUtils.platformIs().iPhone) document.body.style.height = `${height}px`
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

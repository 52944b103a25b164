import { never } from './never'

/**
 * Lets one call of a burst pass: the first one at once, or with `leading` off the last one after `wait`
 * milliseconds. The promises of the other calls never settle.
 */
export function debounce() {
  let timer: ReturnType<typeof setTimeout> | undefined
  return (wait: number, leading = true): Promise<void> =>
    new Promise((resolve) => {
      if (leading && timer === undefined) resolve()
      clearTimeout(timer)
      timer = setTimeout(() => {
        timer = undefined
        if (!leading) resolve()
      }, wait)
    })
}

/** Lets a call pass if more than `interval` milliseconds have gone by since the last one that passed. */
export function throttle() {
  let last = 0
  return (interval: number): Promise<void> => {
    const now = Date.now()
    // After the clock was set back, the throttle would stay closed until it caught up.
    if (Math.abs(now - last) <= interval) return never()
    last = now
    return Promise.resolve()
  }
}

/**
 * Runs `fn` unless an earlier run is pending; a refused call returns false. The promise resolves only if `fn`
 * returns a value other than undefined or false, which mean that it stopped early.
 */
export function syncCall(fn: () => unknown): () => Promise<void> | false {
  let running = false
  const run = async () => {
    running = true
    try {
      const result = fn()
      await result
      return result ? undefined : never()
    } finally {
      running = false
    }
  }
  return () => !running && run()
}

let previous: number | undefined

/**
 * Returns the milliseconds since the previous call by any caller, 0 at first. The whole app shares one clock.
 */
export function getTimeInterval(_key?: string): number {
  const now = Date.now()
  const interval = now - (previous ?? now)
  previous = now
  return interval
}

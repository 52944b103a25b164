import { never } from './never'

/**
 * Lets one call of a burst pass: the first one at once, or with `leading` off the last one after
 * `wait` milliseconds. The others end without result.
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

/** Lets a call pass when more than `interval` milliseconds lie behind the last one that passed. */
export function throttle() {
  let last = 0
  return (interval: number): Promise<void> => {
    const now = Date.now()
    // A clock that was set back must not close the throttle until it has caught up.
    if (Math.abs(now - last) <= interval) return never()
    last = now
    return Promise.resolve()
  }
}

/**
 * Runs `fn` only while no earlier run is pending; a refused call gives false. A run completes only when
 * `fn` answers with something: nothing, or false, means that it went no further.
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

/** Milliseconds since anyone's previous call, 0 at first. One clock serves the whole app. */
export function getTimeInterval(_key?: string): number {
  const now = Date.now()
  const interval = now - (previous ?? now)
  previous = now
  return interval
}

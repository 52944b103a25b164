import { onScopeDispose } from 'vue'
import { setDate } from '@/core/pure/dates'

const MINUTE = 60_000
/** After a shorter time in the background, the data still counts as recent. */
const SHORT = 10 * MINUTE

/**
 * Calls `renew` on a new day, and when the app returns after a long time in the background. Retries a minute
 * after a failure.
 */
export function onStale(renew: () => unknown): void {
  let recentAt = Date.now()

  async function look(): Promise<void> {
    if (document.hidden) return
    const now = Date.now()
    const isStale = now - recentAt > SHORT || setDate(now) !== setDate(recentAt)
    try {
      if (isStale) await renew()
      recentAt = now
    } catch {
      // The network may not be back yet; the next check tries again.
    }
  }

  const clock = setInterval(look, MINUTE)
  document.addEventListener('visibilitychange', look)
  onScopeDispose(() => {
    clearInterval(clock)
    document.removeEventListener('visibilitychange', look)
  })
}

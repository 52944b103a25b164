import { onScopeDispose } from 'vue'
import { setDate } from '@/core/pure/dates'

const MINUTE = 60_000
/** The app may be out of sight for so long, and what it shows still counts as recent. */
const SHORT = 10 * MINUTE

/**
 * Has what a screen shows renewed when the day has changed, and when the app comes back into sight after long. A renewal
 * that fails is tried again a minute later.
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
      // The network may not be back yet.
    }
  }

  const clock = setInterval(look, MINUTE)
  document.addEventListener('visibilitychange', look)
  onScopeDispose(() => {
    clearInterval(clock)
    document.removeEventListener('visibilitychange', look)
  })
}

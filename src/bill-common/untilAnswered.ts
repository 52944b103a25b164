import type { WatchCallback } from 'vue'
import { isLost } from '@/core/pure/envelope'

/** Milliseconds until the server is asked again after a lost answer. */
const PAUSE = 3000

/**
 * Asks the server until it answers, for questions on which a screen depends: a lost answer is not "no". Returns
 * undefined if the watcher that asks has run again meanwhile. `lost` runs after each lost answer.
 */
export async function untilAnswered<Answer>(
  ask: () => Promise<Answer>,
  onCleanup: Parameters<WatchCallback>[2],
  lost?: () => void,
): Promise<Answer | undefined> {
  let isOver = false
  onCleanup(() => (isOver = true))
  while (!isOver) {
    try {
      const answer = await ask()
      return isOver ? undefined : answer
    } catch (failure) {
      if (isOver) return undefined
      if (!isLost(failure)) throw failure
      lost?.()
    }
    await new Promise((resolve) => setTimeout(resolve, PAUSE))
  }
  return undefined
}

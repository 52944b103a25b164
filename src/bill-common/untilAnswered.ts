import { isLost } from '@/core/pure/envelope'

/** Milliseconds until the server is asked again after a lost answer. */
const PAUSE = 3000

/**
 * Asks the server until it answers, for questions on which a screen depends: a lost answer is not "no". Returns
 * undefined if the question is over before. `lost` runs after each lost answer.
 */
export async function untilAnswered<Answer>(
  ask: () => Promise<Answer>,
  isOver: () => boolean,
  lost?: () => void,
): Promise<Answer | undefined> {
  while (!isOver()) {
    try {
      return await ask()
    } catch (failure) {
      if (!isLost(failure)) throw failure
      if (!isOver()) lost?.()
    }
    await new Promise((resolve) => setTimeout(resolve, PAUSE))
  }
  return undefined
}

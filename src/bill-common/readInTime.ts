import { currentScreen } from '@/core/router'
import { Stopped } from '@/ui/messages'
import type { ReadFlags } from './family'

/** How long after a reading an action is sent without another one. */
export const GLANCE = 3_000
/** How long a save waits for the reading before it. */
const PATIENCE = 5_000

/**
 * Returns the result of `read`, or undefined if it fails or takes too long: the request that follows shows the
 * same failure. Ends the action if the user has left the screen meanwhile.
 */
export async function readInTime<Answer>(
  read: (flags: ReadFlags) => Promise<Answer>,
): Promise<Answer | undefined> {
  const screen = currentScreen()
  const request = new AbortController()
  const { signal } = request
  const timer = setTimeout(() => request.abort(), PATIENCE)
  const isOver = new Promise<undefined>((end) => signal.addEventListener('abort', () => end(undefined)))
  try {
    const answer = await Promise.race([read({ autoErrorMsg: false, reads: false, signal }), isOver])
    if (currentScreen() !== screen) throw new Stopped()
    return answer
  } catch (failure) {
    if (failure instanceof Error) throw failure
    return undefined
  } finally {
    clearTimeout(timer)
  }
}

import { currentScreen } from '@/core/router'
import { Stopped } from '@/ui/messages'
import type { ReadFlags } from './family'

/** For so long after a look an action goes by what it has seen: others may have stored something since. */
export const GLANCE = 3_000
/** A save that could arrive is not held up any longer by a reading that doesn't. */
const PATIENCE = 5_000

/**
 * What `read` gives, or nothing where it fails or takes too long: whatever is sent behind it goes on, and will tell of
 * the same failure. Whoever has left the screen meanwhile sends nothing there.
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

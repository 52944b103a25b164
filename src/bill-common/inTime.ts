import type { RequestFlags } from '@/server'
import { answerOf } from './answerOf'

/** Long enough for a reading on a usual network. */
const PATIENCE = 5000

/**
 * Reads what is good to know before a save, but not worth holding it up: undefined where the reading fails, or takes
 * long on a weak network. The save itself will tell.
 */
export async function inTime<Answer>(
  read: (flags: RequestFlags) => PromiseLike<Answer>,
): Promise<Answer | undefined> {
  const reading = new AbortController()
  const isOver = new Promise<undefined>((resolve) =>
    reading.signal.addEventListener('abort', () => resolve(undefined)),
  )
  const timer = setTimeout(() => reading.abort(), PATIENCE)
  const answer = answerOf(read({ autoErrorMsg: false, reads: false, signal: reading.signal }))
  return Promise.race([answer, isOver])
    .catch((failure: unknown) => {
      if (failure instanceof Error) throw failure
      return undefined
    })
    .finally(() => clearTimeout(timer))
}

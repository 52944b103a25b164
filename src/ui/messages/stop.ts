import { isLost } from '@/core/pure/envelope'

/**
 * Ends an action that needs nothing more: its user declined, has left the screen, or has been told why it can't go on.
 * `runAction` swallows it.
 */
export class Stopped extends Error {
  /** `byBackKey`: the question was put away, not answered. */
  constructor(readonly byBackKey = false) {
    super('stopped')
  }
}

/** The sign-in has expired. Screens ask again for what they were waiting for when their user is back. */
export class SignedOut extends Stopped {}

/** For `catch`: goes on with a value in place of one that can't be read. A stop remains one. */
export const fallBackTo =
  <Value>(value: Value) =>
  (failure: unknown): Value => {
    if (failure instanceof Stopped) throw failure
    return value
  }

/** The server may have done what it was sent: its answer is lost, or has come after the sign-in had expired. */
export const isUnanswered = (failure: unknown): boolean => isLost(failure) || failure instanceof SignedOut

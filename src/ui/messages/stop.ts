import { isLost } from '@/core/pure/envelope'

/**
 * Ends an action early: the user has declined, has left the screen, or has been told why the action can't go on.
 * `runAction` ignores it.
 */
export class Stopped extends Error {
  /** `byBackKey`: the question was closed without an answer. */
  constructor(readonly byBackKey = false) {
    super('stopped')
  }
}

/** The sign-in has expired. Screens repeat their pending requests when the user has signed in again. */
export class SignedOut extends Stopped {}

/** Returns a handler for `catch` that gives `value` in place of the failed result, but throws a stop again. */
export const fallBackTo =
  <Value>(value: Value) =>
  (failure: unknown): Value => {
    if (failure instanceof Stopped) throw failure
    return value
  }

/** Whether the server may have carried out the request: the response was lost, or the sign-in has expired. */
export const isUnanswered = (failure: unknown): boolean => isLost(failure) || failure instanceof SignedOut

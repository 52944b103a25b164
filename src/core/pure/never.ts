/**
 * "Ended without result": the user declined, or must sign in again. The promise never settles, so
 * none of the caller's continuations runs, neither for success nor for failure.
 */
export function endWithoutResult<T = never>(): Promise<T> {
  return new Promise<T>(() => {})
}

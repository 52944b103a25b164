let count = 0

/** Whether a request is changing data on the server; until it is answered, the user can do nothing else. */
export const isSending = (): boolean => count > 0

/** Marks a changing request as pending; the returned function marks it as answered. */
export function beginSending(): () => void {
  count++
  return () => void count--
}

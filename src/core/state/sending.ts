let count = 0

/** The server is changing something: until it has answered, nothing else can be done. */
export const isSending = (): boolean => count > 0

/** Gives the function that ends it. */
export function beginSending(): () => void {
  count++
  return () => void count--
}

/** Creates a temporary row id for one screen. It can repeat, so bill lines use `newLineKey`. */
export function createUUID(): string {
  const now = new Date()
  const random = Math.floor(Math.random() * 10_001)
  return `qyCreateParams${now.getMinutes()}${now.getSeconds()}${now.getMilliseconds()}${random}`
}

// The random part keeps keys unique if the device's clock is set back between two starts.
const start = [Date.now(), ...crypto.getRandomValues(new Uint32Array(2))]
  .map((part) => part.toString(36))
  .join('-')
let count = 0

/** Creates a line key that is unique across all runs of the app. */
export function newLineKey(): string {
  count += 1
  return `line-${start}-${count}`
}

/** A temporary id for a row on one screen. It can repeat: lines of a bill take `newLineKey`. */
export function createUUID(): string {
  const now = new Date()
  const random = Math.floor(Math.random() * 10_001)
  return `qyCreateParams${now.getMinutes()}${now.getSeconds()}${now.getMilliseconds()}${random}`
}

// The random part keeps two starts apart even when the device's clock was set back between them.
const start = [Date.now(), ...crypto.getRandomValues(new Uint32Array(2))]
  .map((part) => part.toString(36))
  .join('-')
let count = 0

/** A key that no other line has, in this run of the app or in any other. */
export function newLineKey(): string {
  count += 1
  return `line-${start}-${count}`
}

export type KeypadKey = '0' | '1' | '2' | '3' | '4' | '5' | '6' | '7' | '8' | '9' | '.' | 'delete'

export interface KeypadLimits {
  /** Whole numbers only. */
  integer?: boolean
  /** Most decimals. */
  pointSize?: number | string
  /** Most digits before a point is typed. */
  intLength?: number | string
}

/**
 * The one rule of every keypad: the text after a key, unchanged when the key is refused. An old server's "8.00" would
 * take no further digit: amounts are read as numbers before they are typed on.
 */
export function pressKey(
  text: string,
  key: KeypadKey,
  { integer = false, pointSize = 4, intLength = 8 }: KeypadLimits = {},
): string {
  if (key === 'delete') return text.length === 1 ? '0' : text.slice(0, -1)

  const hasPoint = text.includes('.')
  if (key === '.') return hasPoint || integer ? text : `${text}.`
  if (hasPoint) {
    const [, decimals] = /^\d+\.(\d*)$/.exec(text) ?? []
    return decimals !== undefined && decimals.length < Number(pointSize) ? text + key : text
  }
  if (text.length >= Number(intLength)) return text
  return text === '0' ? key : text + key
}

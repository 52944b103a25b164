export type KeypadKey = '0' | '1' | '2' | '3' | '4' | '5' | '6' | '7' | '8' | '9' | '.' | 'delete'

export interface KeypadLimits {
  /** Whole numbers only. */
  integer?: boolean
  /** The highest number of decimals. */
  pointSize?: number | string
  /** The highest number of digits before the point. */
  intLength?: number | string
}

/**
 * Returns the text after a key press, or the same text if the key is refused; every keypad uses this rule.
 * Turn amounts into numbers before they become `text`: an old server's "8.00" would take no further digit.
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

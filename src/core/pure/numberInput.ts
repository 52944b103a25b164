/** Limits as screens pass them: numbers, or numbers as text. */
export interface NumberLimits {
  /** Whole numbers only. */
  integer?: boolean
  min?: number | string
  max?: number | string
  /** The highest number of decimals; null accepts any text. */
  pointSize?: number | string | null
  /** The highest number of digits in text without a point. */
  intLength?: number | string
}

/** Chinese keyboards also type full-width digits, and a full stop (。) for the point. */
const onlyNumberCharacters = (text: string) =>
  text
    .normalize('NFKC')
    .replace(/。/g, '.')
    .replace(/[^\d.-]/g, '')

/** Returns the number in a text ("￥1200.5" gives 1200.5), or 0. */
export function cleanNumber(value: unknown, integer = false): number {
  const number = typeof value === 'number' ? value : parseFloat(onlyNumberCharacters(String(value ?? '')))
  if (Number.isNaN(number)) return 0
  return integer ? Math.floor(number) : number
}

export function clampNumber(value: unknown, { integer, min = 0, max = Infinity }: NumberLimits): number {
  return Math.max(Number(min), Math.min(Number(max), cleanNumber(value, integer)))
}

function fits(text: string, { pointSize = 0, intLength }: NumberLimits): boolean {
  if (pointSize === null) return true
  const [whole = '', decimals, ...rest] = text.split('.')
  if (decimals === undefined) return /^-?\d*$/.test(text) && text.length <= Number(intLength ?? Infinity)
  return /^\d+$/.test(whole) && decimals.length <= Number(pointSize) && /^\d*$/.test(decimals) && !rest.length
}

/** Returns a number box's new text after typing, or undefined if the box must keep its old text, `shown`. */
export function typeNumber(typed: string, limits: NumberLimits, shown = ''): string | undefined {
  let text = onlyNumberCharacters(typed)
  // A lone point becomes "0.", because "." followed by a digit would be refused.
  if (text === '.') text = '0.'
  if (limits.integer && text.includes('.')) {
    const whole = text.slice(0, text.indexOf('.'))
    // The point stays and blocks the digits after it; without it, 5.7 would become 57.
    text = [text, shown].includes(`${whole}.`) ? `${whole}.` : whole
  }
  return fits(text, limits) ? text : undefined
}

/** Returns the text for a box that always holds a number: empty becomes 0, and leading zeros go at once. */
export function fillNumber(typed: string): string {
  const [whole = '', decimals] = onlyNumberCharacters(typed).split('.')
  const digits = whole.replace(/^(-?)0+(?=\d)/, '$1')
  const filled = /\d/.test(digits) ? digits : '0'
  return decimals === undefined ? filled : `${filled}.${decimals}`
}

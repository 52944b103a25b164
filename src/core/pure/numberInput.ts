/** Limits as screens give them: numbers, or texts that read as numbers. */
export interface NumberLimits {
  /** Whole numbers only. */
  integer?: boolean
  min?: number | string
  max?: number | string
  /** Most decimals; null takes any text. */
  pointSize?: number | string | null
  /** Most digits of a text without a point. */
  intLength?: number | string
}

/** Chinese keyboards also give wide digits, and their own full stop for the point. */
const onlyNumberCharacters = (text: string) =>
  text
    .normalize('NFKC')
    .replace(/。/g, '.')
    .replace(/[^\d.-]/g, '')

/** The number in a text ("￥1200.5" is 1200.5), 0 where there is none. */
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

/** What a number box shows after its text was changed; nothing when it has to keep its old text, `shown`. */
export function typeNumber(typed: string, limits: NumberLimits, shown = ''): string | undefined {
  let text = onlyNumberCharacters(typed)
  // A lone point would refuse every digit after it.
  if (text === '.') text = '0.'
  if (limits.integer && text.includes('.')) {
    const whole = text.slice(0, text.indexOf('.'))
    // A typed point stays, and keeps the digits behind it out: without it, 5.7 would become 57.
    text = [text, shown].includes(`${whole}.`) ? `${whole}.` : whole
  }
  return fits(text, limits) ? text : undefined
}

/** The text of a box that always holds a number: empty is 0, and needless zeros go at once. */
export function fillNumber(typed: string): string {
  const [whole = '', decimals] = onlyNumberCharacters(typed).split('.')
  const digits = whole.replace(/^(-?)0+(?=\d)/, '$1')
  const filled = /\d/.test(digits) ? digits : '0'
  return decimals === undefined ? filled : `${filled}.${decimals}`
}

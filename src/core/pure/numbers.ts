/** Lifts a decimal half that a binary number holds a little too low (1.005, 2.675) to where it rounds up. */
const NUDGE = 1e-10

function round(value: unknown, digits: number): number {
  const nudged = Number(value) + NUDGE
  if (!Number.isFinite(nudged)) return 0
  const scale = 10 ** digits
  // Math.round can give -0, which would print a minus sign.
  return Math.round(nudged * scale) / scale || 0
}

/**
 * The one rounding rule of every amount, price and money: half goes up, and what is no number is 0.
 * Filled with zeros to exactly `digits` decimals unless `pad` is off.
 */
export function toFixedZPX(value: unknown, digits = 0, pad = true): string {
  const rounded = round(value, digits)
  return pad ? rounded.toFixed(digits) : String(rounded)
}

export function toFixedParseNumber(value: unknown, digits = 0): number {
  return round(value, digits)
}

/** The number that a text begins with ("12abc" is 12), and 0 where there is none. */
export function readNumber(value: unknown): number {
  const number = parseFloat(String(value))
  return Number.isFinite(number) ? number : 0
}

export function isEqualNumberString(a: unknown, b: unknown): boolean {
  return parseFloat(String(a)) === parseFloat(String(b))
}

export function checkNumberPoint(value: unknown, digits: number): boolean {
  const [, decimals = ''] = String(value).split('.')
  return decimals.length <= digits
}

/** Cuts the decimals behind `digits`, without rounding. */
export function formatNumByPoint<T>(value: T, digits: number): T | number {
  if (checkNumberPoint(value, digits)) return value
  const text = String(value)
  return parseFloat(text.slice(0, text.indexOf('.') + 1 + digits))
}

/** The quotient, or nothing without a divisor: what would be infinite must never reach a line. */
export function divide(dividend: number, divisor: number): number | undefined {
  return divisor === 0 ? undefined : dividend / divisor
}

/** How many of the second unit one of the first holds. Where one has no value, nothing can be converted: 1. */
export function unitFactor(
  unit: { value?: unknown } | null | undefined,
  other: { value?: unknown } | null | undefined,
): number {
  return divide(readNumber(unit?.value), readNumber(other?.value)) || 1
}

/** Removes what binary arithmetic leaves behind the tenth decimal: 7.000000000000001 is 7. */
export function dropNoise(value: number): number {
  return Number(value.toFixed(10))
}

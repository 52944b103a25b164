/** Makes halves round up that binary numbers store slightly too low (1.005, 2.675). */
const NUDGE = 1e-10

function round(value: unknown, digits: number): number {
  const nudged = Number(value) + NUDGE
  if (!Number.isFinite(nudged)) return 0
  const scale = 10 ** digits
  // Math.round can return -0, which would show a minus sign.
  return Math.round(nudged * scale) / scale || 0
}

/**
 * Rounds every amount, price and total: half goes up, and anything but a number gives 0. Pads with zeros to
 * `digits` decimals unless `pad` is off.
 */
export function toFixedZPX(value: unknown, digits = 0, pad = true): string {
  const rounded = round(value, digits)
  return pad ? rounded.toFixed(digits) : String(rounded)
}

export function toFixedParseNumber(value: unknown, digits = 0): number {
  return round(value, digits)
}

/** Returns the number at the start of a text ("12abc" gives 12), or 0. */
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

/** Cuts the decimals after `digits`, without rounding. */
export function formatNumByPoint<T>(value: T, digits: number): T | number {
  if (checkNumberPoint(value, digits)) return value
  const text = String(value)
  return parseFloat(text.slice(0, text.indexOf('.') + 1 + digits))
}

/** Returns undefined for the divisor 0: Infinity must never reach a line. */
export function divide(dividend: number, divisor: number): number | undefined {
  return divisor === 0 ? undefined : dividend / divisor
}

/** How many of the second unit make one of the first; 1 if either has no value. */
export function unitFactor(
  unit: { value?: unknown } | null | undefined,
  other: { value?: unknown } | null | undefined,
): number {
  return divide(readNumber(unit?.value), readNumber(other?.value)) || 1
}

/** Removes binary rounding errors after the tenth decimal: 7.000000000000001 becomes 7. */
export function dropNoise(value: number): number {
  return Number(value.toFixed(10))
}

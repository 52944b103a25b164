import { hiddenValue } from './hiddenValue'
import { dropNoise, readNumber } from './numbers'

/** Keeps the unrounded value of a field until another value is written to the field. */
const exactly = (field: string) =>
  hiddenValue<number | undefined>(field, (row) => [(row as Record<string, unknown>)[field]])

/** Returns a field's value with the decimals that rounding removed from it. */
export const readExact = (row: object, field: string): number =>
  exactly(field).read(row) ?? readNumber((row as Record<string, unknown>)[field])

/** Writes the rounded value to the field and keeps the unrounded one hidden beside it. */
export function writeExact(
  row: object,
  field: string,
  value: number,
  round: (value: number) => unknown,
): void {
  const shown = round(value)
  Object.assign(row, { [field]: shown })
  exactly(field).write(row, dropNoise(value) === shown ? shown : value)
}

/** Drops the unrounded value, because the user has typed a new one. */
export const forgetExact = (row: object, field: string): void => exactly(field).write(row, undefined)

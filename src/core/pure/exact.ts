import { beside } from './beside'
import { dropNoise, readNumber } from './numbers'

/** What a rounded figure stands for, as long as nobody writes another one. */
const exactly = (field: string) =>
  beside<number | undefined>(field, (row) => [(row as Record<string, unknown>)[field]])

/** A figure with all its decimals: what rounding has taken from it stands beside the record. */
export const readExact = (row: object, field: string): number =>
  exactly(field).read(row) ?? readNumber((row as Record<string, unknown>)[field])

/** Writes a figure rounded, and keeps what rounding takes from it. */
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

/** For a figure that was typed: it means what it says. */
export const forgetExact = (row: object, field: string): void => exactly(field).write(row, undefined)

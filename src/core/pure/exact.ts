import { readNumber } from './numbers'
import { sameRecord } from './records'

/** Beside a record's rounded figures: what they stand for. It goes along with copies, and is never sent. */
const exact = Symbol('exact figures')

/** The figures that a line had in its former units. */
const units = Symbol('figures by unit')

type Exact = Record<string, { shown: unknown; value: number }>

interface Besides {
  [exact]?: Exact
  [units]?: {
    /** Whoever edits the line makes the former figures worthless. */
    now: object
    former: Record<string, { figures: object; exact?: Exact }>
  }
}

const besides = (row: object) => row as Besides

/** A figure with all its decimals, as long as the field holds the rounded one that was written with it. */
export function readExact(row: object, field: string): number {
  const held = (row as Record<string, unknown>)[field]
  const known = besides(row)[exact]?.[field]
  return known && known.shown === held ? known.value : readNumber(held)
}

/** Writes a figure rounded, and keeps what rounding takes from it. */
export function writeExact(
  row: object,
  field: string,
  value: number,
  round: (value: number) => number,
): void {
  const shown = round(value)
  Object.assign(row, { [field]: shown })
  if (shown === value) forgetExact(row, field)
  else besides(row)[exact] = { ...besides(row)[exact], [field]: { shown, value } }
}

/** For a figure that was typed: it means what it says. */
export function forgetExact(row: object, field: string): void {
  const { [field]: known, ...others } = besides(row)[exact] ?? {}
  if (known) besides(row)[exact] = others
}

/** Converts a line's figures into another unit, or brings them back with a unit that the line has had. */
export function rememberUnit(
  row: { unitDTO?: { value?: unknown } | null },
  fields: readonly string[],
  unit: { value?: unknown } | null | undefined,
  convert: () => void,
): void {
  const line = besides(row)
  const figures = () =>
    Object.fromEntries(fields.map((field) => [field, (row as Record<string, unknown>)[field]]))
  const before = { figures: figures(), exact: line[exact] }
  const former = line[units] && sameRecord(line[units].now, before.figures) ? line[units].former : {}
  const known = former[String(unit?.value)]
  if (known) Object.assign(row, known.figures, { [exact]: known.exact })
  else convert()
  line[units] = {
    now: figures(),
    former: { ...former, [String(row.unitDTO?.value)]: before },
  }
}

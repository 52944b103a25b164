import type { Component } from 'vue'
import { readNumber } from '@/core/pure/numbers'
import { $qyNotify, $qyToast, Stopped } from '@/ui/messages'
import type { FieldPlace } from '@/ui/rows/fieldPlace'
import { WrongAmount } from '@/ui/rows/wrongAmount'
import { markEdited, type BillLine } from '../lines'
import type { LineLocks } from './lineLocks'

interface CellRowBase<Line> {
  label: string
  /** The colour of a figure that should stand out. */
  tone?(line: Line): 'danger' | 'above' | 'below' | undefined
  shown?(line: Line): boolean
}

/** An amount that is typed in the cell. */
interface AmountRowBase<Line> extends CellRowBase<Line> {
  /** Returns a text beside the amount, usually the goods' size. It stands where a label is missing. */
  aside?(line: Line): string | undefined
  /** Returns the unit's name. */
  unit?(line: Line): string | undefined
  /** Lets the user choose another unit when he taps the present one. */
  changeUnit?(line: Line): unknown
  /** Returns whether the unit is only text, although there is `changeUnit`. */
  fixedUnit?(line: Line): boolean
  /** The unit stays open while the amount is locked; otherwise both are locked together. */
  freeUnit?: boolean
  /** Returns whether the amount is locked in editable lines. For the line's own amount, use `locks.amount`. */
  locked?(line: Line): boolean | string | undefined
  /** The amount can be typed even where the lines are read-only. */
  alwaysOn?: boolean
  decimals?(): number
  /** Rounds the amount on the screen, as the line holds more decimals. */
  rounds?: boolean
  /**
   * Updates the line's other figures. It runs for each keystroke, each time on the line as it was before the typing.
   * Changes outside of the line belong in `leave`.
   */
  change?(line: Line): unknown
}

export type AmountRow<Line> = AmountRowBase<Line> & FieldPlace<Line>

/** Whether the unit can't be changed. A locked amount locks it, too: 3 weighed kilograms must not become 3 bags. */
export const isUnitFixed = <Line>(
  { fixedUnit, freeUnit, locked }: AmountRowBase<Line>,
  line: Line,
): boolean => Boolean(fixedUnit?.(line) || (!freeUnit && locked?.(line)))

export interface CellText<Line> extends CellRowBase<Line> {
  text(line: Line): unknown
  /** Edits what the text shows. It marks the line as edited, and is off where lines are read-only. */
  tap?(line: Line): unknown
  /** Opens something to read, such as "查看BOM明细>", on read-only lines, too. */
  view?(line: Line): unknown
  /** Shows an arrow, where the text doesn't tell that it can be tapped. */
  hasArrow?: boolean
}

/** Returns the goods' size or packing. */
export const specOf = ({ goodsDTO }: BillLine): string | undefined => goodsDTO?.spec

/** The usual texts around a line's own amount: `{ ...usualAmount, field: 'busUnitAmount', change }`. */
export const usualAmount = {
  label: '',
  unit: ({ unitDTO }: BillLine) => unitDTO?.name,
  aside: specOf,
}

/** A row of its own for the goods' size, if they have one. */
export const specRow = (label = ''): CellText<BillLine> => ({
  label,
  text: specOf,
  shown: (line) => Boolean(specOf(line)),
})

/** Content and behaviour of a line's cell, in the bill and in its popups. */
export interface CellDefinition<Line> {
  rows: readonly (AmountRow<Line> | CellText<Line>)[]
  /** Also apply to whatever changes the lines from outside the cell: scans, counts and deletions. */
  locks?: LineLocks<Line>
  /** Replaces the rows below the goods' name. It gets the properties `line` and `disabled`. */
  own?: Component
  /** Returns the title of a line, where it isn't just the goods' name. */
  title?(line: Line): string
  /** Returns whether the line is highlighted. */
  isActive?(line: Line): boolean
  /** Returns whether the line belongs to the one above it. */
  isPart?(line: Line): boolean
  /** Leaves out the goods' picture and the heading, where all lines are of the same goods. */
  isBare?: boolean
  /** Returns a short text behind the goods' name. */
  mark?(line: Line): string | false | undefined
  /** Runs when an amount gets the focus. */
  enter?(line: Line, field: string): unknown
  /**
   * Runs when an amount loses the focus. When it fails, the focus returns to that amount, or to the one that a
   * `WrongAmount` names. `before`: the line as it was, if the user has typed another number.
   */
  leave?(line: Line, field: string, before?: Line): unknown
  /** Opens the line's details, for editing or only for reading. */
  edit?(line: Line): unknown
  /** Weighs goods that can be weighed. */
  weigh?(line: Line): unknown
}

/** Returns the cell for read-only lines, whatever else can be done with them. */
export const toLookAt = <Line>({ rows, ...cell }: CellDefinition<Line>): CellDefinition<Line> => ({
  ...cell,
  edit: undefined,
  weigh: undefined,
  rows: rows.map((row) =>
    'field' in row ? { ...row, locked: () => true, changeUnit: undefined } : { ...row, tap: undefined },
  ),
})

/** Returns the handler of a tap on a line. At an amount of 0 it does nothing, marks no edit, and shows `message`. */
export const unlessZero =
  <Line extends BillLine, Result>(
    field: keyof Line & string,
    action: (line: Line) => Result,
    message?: string,
  ) =>
  (line: Line): Result => {
    if (readNumber(line[field]) !== 0) return action(line)
    if (message) void $qyNotify.fail(message)
    throw new Stopped()
  }

/** For `leave`: changes an amount of 0 to 1, tells the user, and marks the line as edited. */
export function repairZero<Line extends BillLine>(
  line: Line,
  field: keyof Line & string,
  message: string,
): void {
  if (readNumber(line[field]) !== 0) return
  void $qyToast.fail(message)
  Object.assign(line, { [field]: 1 })
  markEdited(line)
}

/** For `leave`: refuses an amount of 0, and moves the focus to it, whichever field was left. */
export function refuseZero<Line extends BillLine>(
  line: Line,
  field: keyof Line & string,
  message: string,
): void {
  if (line[field] !== 0) return
  void $qyNotify.fail(message)
  throw new WrongAmount(field)
}

import type { Component } from 'vue'
import { readNumber } from '@/core/pure/numbers'
import { $qyNotify, $qyToast, Stopped } from '@/ui/messages'
import { markEdited, type BillLine } from '../lines'
import type { FieldPlace } from '../rows/fieldPlace'
import type { LineLocks } from './lineLocks'

interface CellRowBase<Line> {
  label: string
  /** The colour of a figure that stands out. */
  tone?(line: Line): 'danger' | 'above' | 'below' | undefined
  shown?(line: Line): boolean
}

/** An amount that is typed in the cell. */
interface AmountRowBase<Line> extends CellRowBase<Line> {
  /** The unit's text. */
  unit?(line: Line): string | undefined
  /** A tap on the unit asks for another one. */
  changeUnit?(line: Line): unknown
  /** Shows the unit as text although there is `changeUnit`. */
  fixedUnit?(line: Line): boolean
  /** The unit can be changed while the amount is locked. Otherwise what locks one locks the other. */
  freeUnit?: boolean
  /** Shown as text although the lines may be edited. For the line's own amount: `locks.amount`. */
  locked?(line: Line): boolean | string | undefined
  /** Typed in although the lines may not be edited. */
  alwaysOn?: boolean
  decimals?(): number
  /** The line holds more decimals than are shown. */
  rounds?: boolean
  /** After each keystroke. */
  change?(line: Line): unknown
}

export type AmountRow<Line> = AmountRowBase<Line> & FieldPlace<Line>

/** Three kilograms that a scale has found are never three bags. */
export const isUnitFixed = <Line>(
  { fixedUnit, freeUnit, locked }: AmountRowBase<Line>,
  line: Line,
): boolean => Boolean(fixedUnit?.(line) || (!freeUnit && locked?.(line)))

export interface CellText<Line> extends CellRowBase<Line> {
  text(line: Line): unknown
  /** Changes what the text says. It counts as an edit, and is off where lines can only be read. */
  tap?(line: Line): unknown
  /** Opens something to look at, on any line: "查看BOM明细>". */
  view?(line: Line): unknown
  /** An arrow behind the text invites to look, where the text doesn't. */
  hasArrow?: boolean
}

/** The goods' size or packing, where they have one. */
export const specRow = (label = ''): CellText<BillLine> => ({
  label,
  text: ({ goodsDTO }) => goodsDTO?.spec,
  shown: ({ goodsDTO }) => Boolean(goodsDTO?.spec),
})

/** What a line's cell shows, and what it does: the same in the bill and in its popups. */
export interface CellDefinition<Line> {
  rows: readonly (AmountRow<Line> | CellText<Line>)[]
  /** Hold for whatever is done with the lines around the cell: scans, counts and deletions. */
  locks?: LineLocks<Line>
  /** Draws what stands below the goods' name, in the place of rows; it gets the properties `line` and `disabled`. */
  own?: Component
  /** What the line is called, where that isn't the goods' name alone. */
  title?(line: Line): string
  /** The line stands out from the others. */
  isActive?(line: Line): boolean
  /** The line belongs to the one above it. */
  isPart?(line: Line): boolean
  /** Leaves out the goods' picture and the heading, where all lines are of the same goods. */
  isBare?: boolean
  /** A short text behind the goods' name. */
  mark?(line: Line): string | false | undefined
  /** Runs when an amount gets the focus. */
  enter?(line: Line, field: string): unknown
  /**
   * Runs when an amount loses the focus. When it fails, the focus goes back to that amount, or to the
   * one that a `WrongAmount` names. `isChanged`: another number was typed since it got the focus.
   */
  leave?(line: Line, field: string, isChanged: boolean): unknown
  /** Opens the line's details, to be changed or only to be read. */
  edit?(line: Line): unknown
  /** For goods that can be weighed. */
  weigh?(line: Line): unknown
}

/** The same cell where lines can only be looked at, whatever else can be done with them. */
export const toLookAt = <Line>({ rows, ...cell }: CellDefinition<Line>): CellDefinition<Line> => ({
  ...cell,
  edit: undefined,
  weigh: undefined,
  rows: rows.map((row) =>
    'field' in row ? { ...row, locked: () => true, changeUnit: undefined } : { ...row, tap: undefined },
  ),
})

/** Thrown in `leave`: the amount that has to be corrected. */
export class WrongAmount extends Stopped {
  constructor(readonly field: string) {
    super()
  }
}

/** For a tap on a line. At an amount of 0 it does nothing, not even an edit; `message` says why. */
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

/** For `leave`: an amount of 0 becomes 1, and the user is told. It counts as an edit even if nothing was typed. */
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

/** For `leave`: an amount of 0 is not accepted, and the focus goes to it, whichever field was left. */
export function refuseZero<Line extends BillLine>(
  line: Line,
  field: keyof Line & string,
  message: string,
): void {
  if (line[field] !== 0) return
  void $qyNotify.fail(message)
  throw new WrongAmount(field)
}

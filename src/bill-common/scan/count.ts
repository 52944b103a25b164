import { readExact, writeExact } from '@/core/pure/exact'
import { unitFactor } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { CellDefinition } from '../line-list/cell'
import type { BillLine, House } from '../lines'
import type { Lookup } from '@/ui/popups/lookUp'
import { round } from '../round'
import { recounted } from '../versions/figures'

export interface CountedLine extends BillLine {
  /** The scanner's count, in the line's unit. Undefined if the line wasn't counted. */
  scanAmount?: number | string
  /** `redScan` 1: the amount was counted by scanner. */
  additional?: { redScan?: number } | null
}

export interface ScanCount<Line extends CountedLine> {
  /** The field in which the count is stored. */
  amount: keyof Line & string
  houseOf: (line: Line) => House | null | undefined
  /** The text before a warehouse's name, such as "出库仓库：". */
  houseLabel?: string
  /** Has a row for `scanAmount`. Its locks also apply to codes. */
  cell: CellDefinition<Line>
  disabled?: boolean
  /** Asks the server for the goods of a code, in the unit that the code stands for. */
  find(code: string): Promise<Line | undefined>
  /**
   * Returns a counted line for goods that the bill doesn't have, or shows why not, and fails. `house`: the
   * warehouse that is being counted, if there is one at a time. `lines`: all present lines.
   */
  add(scanned: Line, house: House, lines: readonly Line[]): Promise<Line> | Line
  /** Updates money and second amount after a count. */
  follow(line: Line): void
  setAmount(line: Line, amount: number): void
  /**
   * Returns whether the count continues from the line's amount, instead of starting at 0. By default it does,
   * unless the amount is marked as typed.
   */
  countsOn?(line: Line): boolean
  /** A count that the user sets to 0 becomes the amount; otherwise the line keeps its former amount. */
  takesZero?: boolean
  /** The chosen line of some goods stays chosen while others are scanned. */
  keepsChoice?: boolean
  /** A second tap on a chosen line ends the choice. */
  tapGivesUp?: boolean
  /** Counts a code in another way, over all lines of its goods. Returns the line for the next code. */
  spread?(ofGoods: Line[], scanned: Line, chosen?: Line): Line | undefined
  /** Counts one warehouse at a time. */
  houses?: CountedHouses<Line>
}

export interface CountedHouses<Line> {
  lookup: Lookup<House>
  /**
   * Saves the bill before the next warehouse, if the user wants that, and returns its lines, saved or not. Rejects only if
   * the sign-in has expired.
   */
  save(lines: Line[]): Promise<readonly Line[]>
}

/** Whether the line's amount comes from a scanner. Some servers send the mark as text. */
export const wasCounted = ({ additional }: Pick<CountedLine, 'additional'>): boolean =>
  Number(additional?.redScan) === 1

const countsOnUsually = ({ additional }: CountedLine) =>
  Boolean(additional) && String(additional?.redScan) !== '0'

/** Starts the count of a line. An amount that was counted before is continued. */
export function startCount<Line extends CountedLine>(
  line: Line,
  { amount, countsOn = countsOnUsually }: ScanCount<Line>,
): void {
  if (countsOn(line)) writeExact(line, 'scanAmount', readExact(line, amount), round)
}

/** Adds one of the scanned unit to the count. The sum stays exact: 12 pieces are one box of 12. */
export function countOne(line: CountedLine, { unitDTO }: CountedLine): void {
  const sum = readExact(line, 'scanAmount') + unitFactor(unitDTO, line.unitDTO)
  writeExact(line, 'scanAmount', Math.min(sum, store.maxAmount), round)
}

/** Turns the count into the amount. At a count of 0, the line keeps its amount, and gets its money back. */
export function endCount<Line extends CountedLine>(
  line: Line,
  { amount, setAmount, takesZero, countsOn = countsOnUsually }: ScanCount<Line>,
): void {
  const held = readExact(line, amount)
  const count = line.scanAmount === undefined ? held : readExact(line, 'scanAmount')
  // True, too, for a count that is too small to show in the line's unit.
  const isNone = round(count) === 0
  if (line.scanAmount !== undefined && !isNone) {
    if (!countsOn(line)) recounted.write(line, true)
    line.additional = { ...line.additional, redScan: 1 }
  }
  if (count !== held) setAmount(line, isNone && (count > 0 || !takesZero) ? held : count)
  delete line.scanAmount
}

import { readExact, writeExact } from '@/core/pure/exact'
import { unitFactor } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { CellDefinition } from '../line-list/cell'
import type { BillLine, House } from '../lines'
import type { Lookup } from '@/ui/popups/lookUp'
import { round } from '../round'

export interface CountedLine extends BillLine {
  /** What the scanner has counted, in the line's unit. Absent while nobody has counted the line. */
  scanAmount?: number | string
  /** `redScan` 1: the amount was counted by scanner. */
  additional?: { redScan?: number } | null
}

export interface ScanCount<Line extends CountedLine> {
  /** The field that the count is stored in. */
  amount: keyof Line & string
  houseOf: (line: Line) => House | null | undefined
  /** Stands before the name of a warehouse: "出库仓库：". */
  houseLabel?: string
  /** Has a row for "scanAmount". Its `locks` hold for codes too. */
  cell: CellDefinition<Line>
  disabled?: boolean
  /** Asks the server for the goods of a code, in the unit that the code stands for. */
  find(code: string): Promise<Line | undefined>
  /**
   * Makes a line of goods that the bill doesn't hold, with a count; or says why not, and declines. `house`
   * is the one that is being counted, where that is one at a time; `lines` are all that there are by now.
   */
  add(scanned: Line, house: House, lines: readonly Line[]): Promise<Line> | Line
  /** Money and assist amount follow the count. */
  follow(line: Line): void
  setAmount(line: Line, amount: number): void
  /**
   * Whether a line's amount is counted on; otherwise its count begins at 0. Without it all amounts are
   * that were not marked as typed.
   */
  countsOn?(line: Line): boolean
  /** A count that the user sets back to 0 becomes the amount; otherwise the line keeps the one it had. */
  takesZero?: boolean
  /** The line that was chosen for some goods stays so while others are scanned. */
  keepsChoice?: boolean
  /** A second tap on a chosen line gives the choice up. */
  tapGivesUp?: boolean
  /** Counts a code onto the lines of its goods in another way, and gives the line that takes the next one. */
  spread?(ofGoods: Line[], scanned: Line, chosen?: Line): Line | undefined
  /** Counts one warehouse at a time. */
  houses?: CountedHouses<Line>
}

export interface CountedHouses<Line> {
  lookup: Lookup<House>
  /** Offered on the way to another warehouse: saves the bill, and gives its lines. Must be able to fail. */
  save(lines: Line[]): Promise<readonly Line[]>
}

/** The line's amount comes from a scanner. Some servers send the mark as a text. */
export const wasCounted = ({ additional }: Pick<CountedLine, 'additional'>): boolean =>
  Number(additional?.redScan) === 1

const countsOnUsually = ({ additional }: CountedLine) =>
  Boolean(additional) && String(additional?.redScan) !== '0'

/** Amounts that were counted before are counted on. */
export function startCount<Line extends CountedLine>(
  line: Line,
  { amount, countsOn = countsOnUsually }: ScanCount<Line>,
): void {
  if (countsOn(line)) writeExact(line, 'scanAmount', readExact(line, amount), round)
}

/** Counts one more of the scanned unit. The sum stays exact: twelve pieces are one box of 12. */
export function countOne(line: CountedLine, { unitDTO }: CountedLine): void {
  const sum = readExact(line, 'scanAmount') + unitFactor(unitDTO, line.unitDTO)
  writeExact(line, 'scanAmount', Math.min(sum, store.maxAmount), round)
}

/** The count becomes the amount. A line whose count says 0 keeps its amount and gets its money back. */
export function endCount<Line extends CountedLine>(
  line: Line,
  { amount, setAmount, takesZero }: ScanCount<Line>,
): void {
  const held = readExact(line, amount)
  const count = line.scanAmount === undefined ? held : readExact(line, 'scanAmount')
  // Too little for the line's unit to show, too.
  const isNone = round(count) === 0
  if (line.scanAmount !== undefined && !isNone) line.additional = { ...line.additional, redScan: 1 }
  if (count !== held) setAmount(line, isNone && (count > 0 || !takesZero) ? held : count)
  delete line.scanAmount
}

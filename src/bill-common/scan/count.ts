import { readNumber } from '@/core/pure/numbers'
import type { CellDefinition } from '../line-list/cell'
import type { BillLine, House } from '../lines'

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
  /** Has a row for "scanAmount". */
  cell: CellDefinition<Line>
  disabled?: boolean
  /** Asks the server for the goods of a code, in the unit that the code stands for. */
  find(code: string): PromiseLike<Line | undefined>
  /** Makes a line of goods that the bill doesn't hold, with a count; or says why not, and declines. */
  add(scanned: Line): PromiseLike<Line>
  /** Money and assist amount follow the count. */
  follow(line: Line): void
  setAmount(line: Line, amount: number): void
}

/** Amounts that were counted before are counted on. */
export function startCount<Line extends CountedLine>(line: Line, { amount }: ScanCount<Line>): void {
  if (line.additional && line.additional.redScan !== 0) line.scanAmount = line[amount] as number
}

/** The count becomes the amount. A line that was counted down to 0 keeps its amount and gets its money back. */
export function endCount<Line extends CountedLine>(line: Line, { amount, setAmount }: ScanCount<Line>): void {
  const held = readNumber(line[amount])
  const count = readNumber(line.scanAmount ?? held)
  if (line.scanAmount !== undefined && count > 0) line.additional = { ...line.additional, redScan: 1 }
  if (count !== held) setAmount(line, count || held)
  delete line.scanAmount
}

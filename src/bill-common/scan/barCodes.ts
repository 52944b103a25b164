import { unitFactor } from '@/core/pure/numbers'
import { countValueOf } from '@/core/pure/countValue'
import { refuseLockedAmount, type LineLocks } from '../line-list/lineLocks'
import type { Search } from '../line-list/search'
import { groupLines, liveLines, markEdited, type BillLine, type House } from '../lines'
import { refuse } from '../refuse'
import { findByBarCode } from './codes'

interface BarCodeRules<Line> {
  houseOf: (line: Line) => House | null | undefined
  locks?: LineLocks<Line>
  /** May refuse a line before the list is reduced to it. */
  check?(line: Line): void
  /** Lists all lines if none has the goods; otherwise the list is empty then. */
  missingShowsAll?: boolean
  setAmount(line: Line, amount: number): unknown
}

/** For a line search: sets the first line of the goods to the bar code's fixed amount, and lists that line alone. */
export function takeBarCode<Line extends BillLine>(
  scanned: Line,
  { lines, showOnly }: Search<Line>,
  { houseOf, locks, check, missingShowsAll, setAmount }: BarCodeRules<Line>,
): void {
  const line = groupLines(liveLines(lines), houseOf)
    .flatMap((group) => group.lines)
    .find(({ goodsDTO }) => goodsDTO?.id === scanned.goodsDTO?.id)
  if (line) check?.(line)
  showOnly(line ?? (missingShowsAll ? undefined : null))
  if (!line) refuse('无此品项!')
  refuseLockedAmount(locks, line)
  const factor = unitFactor(scanned.unitDTO, line.unitDTO)
  setAmount(line, countValueOf(scanned.goodsDTO) * factor)
  markEdited(line)
}

/** Returns the `take` of a line search that only accepts bar codes. */
export const scanBarCodes =
  <Line extends BillLine>(rules: BarCodeRules<Line>) =>
  async (code: string, place: Search<Line>): Promise<void> => {
    const scanned = await findByBarCode<Line>(code)
    takeBarCode(scanned ?? refuse('当前仓库无此品项!'), place, rules)
  }

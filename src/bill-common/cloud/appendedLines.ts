import { isEqualNumberString } from '@/core/pure/numbers'
import type { Step } from '../actions'
import { liveLines, type BillLine } from '../lines'
import { refuse } from '../refuse'

/** A line of a bill that was made from another bill, to which lines can be added later. */
export interface AppendableLine extends BillLine {
  /** 3: added later. */
  entryFlag?: number | string
  busUnitInAmount?: number | string
}

/** Returns the first added line that has no amount yet. */
export const findUnfilled = <Line extends AppendableLine>(lines: readonly Line[]) =>
  liveLines(lines).find(
    ({ entryFlag, busUnitInAmount }) => Number(entryFlag) === 3 && isEqualNumberString(busUnitInAmount, 0),
  )

/** Refuses a bill in which an added line has no amount. */
export const needAddedAmounts: Step<{ lines: readonly AppendableLine[] }> = ({ lines }) => {
  const empty = findUnfilled(lines)
  if (empty) refuse(`[${empty.goodsDTO?.name}]:请输入大于0的数`, 'fail')
}

import { isEqualNumberString } from '@/core/pure/numbers'
import type { Step } from '../actions'
import { liveLines, type BillLine } from '../lines'
import { refuse } from '../refuse'

/** Lines of a bill that was made from another one, and those that were added to it later. */
export interface AppendableLine extends BillLine {
  /** 3: added. */
  entryFlag?: number | string
  busUnitInAmount?: number | string
}

/** An added line that still lacks its amount. */
export const findUnfilled = <Line extends AppendableLine>(lines: readonly Line[]) =>
  liveLines(lines).find(
    ({ entryFlag, busUnitInAmount }) => Number(entryFlag) === 3 && isEqualNumberString(busUnitInAmount, 0),
  )

/** Refuses a bill with such a line. */
export const needAmounts: Step<{ lines: readonly AppendableLine[] }> = ({ lines }) => {
  const empty = findUnfilled(lines)
  if (empty) refuse(`[${empty.goodsDTO?.name}]:请输入大于0的数`, 'fail')
}

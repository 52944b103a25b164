import { deepCopy } from '@/core/pure/records'
import type { CellDefinition } from '../line-list/cell'
import { giveKeys, type BillLine, type House } from '../lines'
import { openPopup } from '../popups/popups'
import TickLinesPage from './TickLinesPage.vue'

export interface LineChoice<Line> {
  /** `j4/importCell.ts` has one for received goods. */
  cell: CellDefinition<Line>
  houseOf?(line: Line): House | null | undefined
  /** Runs before the ticked lines are handed over: the page stays open when it fails. */
  accept?(ticked: Line[]): unknown
}

/** Lets the user tick lines of a copy, and gives those ticked, without their ticks. */
export const tickLines = <Line extends BillLine>(
  lines: readonly Line[],
  choice: LineChoice<Line>,
): Promise<Line[]> =>
  openPopup(TickLinesPage, {
    lines: giveKeys(deepCopy([...lines])),
    choice: choice as object as LineChoice<BillLine>,
  }) as Promise<BillLine[]> as Promise<Line[]>

import { newLineKey } from '@/core/pure/keys'
import { deepCopy } from '@/core/pure/records'
import type { CellDefinition } from '../line-list/cell'
import { giveKeys, type BillLine, type House } from '../lines'
import { openPopup, type PopupOptions } from '@/ui/popups/popups'
import TickLinesPage from './TickLinesPage.vue'

export interface LineChoice<Line, Taken = Line[]> extends Pick<PopupOptions<Line[], Taken>, 'take'> {
  /** For received goods, `j4/importCell.ts` has one. */
  cell: CellDefinition<Line>
  houseOf?(line: Line): House | null | undefined
}

/** Lets the user tick some of the lines, and returns copies of them. The ticks remain for the next time. */
export const tickLines = <Line extends BillLine, Taken = Line[]>(
  lines: readonly Line[],
  { take, ...choice }: LineChoice<Line, Taken>,
): Promise<Taken> => {
  for (const line of lines) line.uuid ||= newLineKey()
  const copies = (ticked: BillLine[]) => giveKeys(deepCopy(ticked)) as Line[]
  return openPopup(
    TickLinesPage,
    { lines: [...lines], choice: choice as object as LineChoice<BillLine> },
    { take: (ticked) => (take ? take(copies(ticked)) : (copies(ticked) as Taken)) },
  )
}

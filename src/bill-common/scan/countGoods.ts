import { openDraft } from '../line-list/openDraft'
import { startCount, type CountedLine, type ScanCount } from './count'
import CountPage from './CountPage.vue'

/** Lets the user count goods with the handheld's scanner, and returns all lines when he saves. */
export const countGoods = <Line extends CountedLine>(
  lines: readonly Line[],
  count: ScanCount<Line>,
): Promise<Line[]> =>
  openDraft(
    CountPage,
    lines,
    (draft: Line[]) => {
      for (const line of draft) startCount(line, count)
      return { count }
    },
    { asks: () => true },
  )

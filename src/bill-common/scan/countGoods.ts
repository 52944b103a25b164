import { deepCopy } from '@/core/pure/records'
import { keepPhotos } from '../photos/linePhotos'
import { openPopup } from '../popups/popups'
import { startCount, type CountedLine, type ScanCount } from './count'
import CountPage from './CountPage.vue'

/** Lets the user count goods with the handheld's scanner, and gives all lines back when that is saved. */
export function countGoods<Line extends CountedLine>(
  lines: readonly Line[],
  count: ScanCount<Line>,
): Promise<Line[]> {
  const copy = deepCopy([...lines])
  for (const line of copy) startCount(line, count)
  const counting = openPopup(CountPage, {
    lines: copy,
    count: count as object as ScanCount<CountedLine>,
  }) as Promise<CountedLine[]> as Promise<Line[]>
  return counting.catch((declined: unknown) => {
    keepPhotos(lines, copy)
    throw declined
  })
}

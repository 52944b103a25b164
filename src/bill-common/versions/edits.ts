import type { BillLine } from '../lines'
import { finderIn, type Content } from './compare'
import { isSame } from '@/core/pure/records'

/** Tells the lines that were edited since `before` from those that were only opened, and bear the mark too. */
export function editsSince<Line extends BillLine>({
  lines,
}: {
  lines: readonly Line[]
}): (line: Line) => boolean {
  const before = finderIn(lines)
  return (line) => {
    const { uuid, changeType } = line
    const mark = changeType === 'edit' ? { changeType } : {}
    return !isSame({ ...before(line), uuid, ...mark }, line)
  }
}

/** Whether the user has changed the bill since `before`. */
export function hasEdits(now: Content, before: Content): boolean {
  const isEdited = editsSince(before)
  return (
    !isSame(before.header, now.header) ||
    now.lines.length !== before.lines.length ||
    // Fields that nobody has typed in may complete themselves when they are drawn.
    now.lines.some((line) => line.changeType && isEdited(line))
  )
}

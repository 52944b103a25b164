import type { BillLine } from '../lines'
import { finderIn, linesIn, pick, PHOTOS, type Content } from './compare'
import { isSame } from '@/core/pure/records'

/**
 * Returns a test for lines that were edited since `before`. Lines that were only opened have the mark "edit"
 * too.
 */
export function editsSince<Line extends BillLine>({
  lines,
}: {
  lines: readonly Line[]
}): (line: Line) => boolean {
  const before = finderIn(lines)
  return (line) => {
    const { uuid, changeType } = line
    const mark = changeType === 'edit' ? { changeType } : {}
    return !isSame({ ...before(line), uuid, ...mark, ...pick(line, [PHOTOS]) }, line)
  }
}

/** Whether the user has changed the bill since `before`. */
export function hasEdits(now: Content, before: Content, innerLines = ''): boolean {
  const isEdited = editsSince(before)
  // Inner lines, such as materials, have marks of their own.
  const isMarked = (line: BillLine) =>
    [line, ...linesIn(line, innerLines)].some(({ changeType }) => changeType)
  return (
    !isSame(before.header, now.header) ||
    now.lines.length !== before.lines.length ||
    // Drawing a line may complete its fields. Without a mark the user has typed nothing.
    now.lines.some((line) => isMarked(line) && isEdited(line))
  )
}

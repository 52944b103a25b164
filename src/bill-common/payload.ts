import { deepCopy } from '@/core/pure/records'
import type { FamilyDefinition } from './family'
import { changesOf, groupLines, type BillLine, type LineChanges } from './lines'
import { withoutTicks } from './line-list/useTicks'
import { finderIn, isSame, type Content } from './versions'

/** What is sent of a bill: the header with the changed lines. */
export type BillPayload<Header, Line> = Header & LineChanges<Line> & { details: [] }

/** Tells the lines that were edited since `before` from those that were only opened, and bear the mark too. */
function editsSince<Line extends BillLine>({ lines }: Content<object, Line>): (line: Line) => boolean {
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

/**
 * What is completed for a request is completed in a copy: sending changes nothing on the screen. With `before`, lines
 * that are still as they were then don't travel.
 */
export function payloadOf<Header extends object, Line extends BillLine>(
  family: FamilyDefinition<Header, Line>,
  held: Content<Header, Line>,
  before?: Content<Header, Line>,
): BillPayload<Header, Line> {
  const { houseOf } = family
  const { header, lines } = deepCopy({ header: held.header, lines: [...held.lines] })
  withoutTicks(lines)
  const isEdited = before && editsSince(before)
  const untouched = new Set(lines.filter((line) => line.changeType === 'edit' && isEdited?.(line) === false))
  const sent = houseOf ? groupLines(lines, houseOf).flatMap((group) => group.lines) : lines
  family.completeLines?.(sent, header)
  const changes = changesOf(
    sent.filter((line) => !untouched.has(line)),
    family.lineKeyName,
  )
  return { ...header, ...family.sentFields?.(header, sent), ...changes, details: [] }
}

import { deepCopy } from '@/core/pure/records'
import type { FamilyDefinition } from './family'
import { changesOf, groupLines, type BillLine, type LineChanges } from './lines'
import { withoutTicks } from './line-list/useTicks'
import type { Content } from './versions/compare'
import { editsSince } from './versions/edits'

/** The content of a request: the header with the changed lines. */
export type BillPayload<Header, Line> = Header & LineChanges<Line> & { details: [] }

/**
 * Returns the content for a request. Completes a copy, so that sending changes nothing on the screen. Lines
 * that were only opened, and are as they were `before`, are left out.
 */
export function payloadOf<Header extends object, Line extends BillLine>(
  family: FamilyDefinition<Header, Line>,
  held: Content<Header, Line>,
  before: Content<Header, Line>,
): BillPayload<Header, Line> {
  const { houseOf } = family
  const { header, lines } = deepCopy({ header: held.header, lines: [...held.lines] })
  withoutTicks(lines)
  const isEdited = editsSince(before)
  const untouched = new Set(lines.filter((line) => line.changeType === 'edit' && !isEdited(line)))
  const sent = houseOf ? groupLines(lines, houseOf).flatMap((group) => group.lines) : lines
  family.completeLines?.(sent, header)
  const changes = changesOf(
    sent.filter((line) => !untouched.has(line)),
    family.lineKeyName,
  )
  return { ...header, ...family.sentFields?.(header, sent), ...changes, details: [] }
}

import { deepCopy } from '@/core/pure/records'
import type { FamilyDefinition } from './family'
import { changesOf, groupLines, type BillLine, type LineChanges } from './lines'
import { withoutTicks } from './line-list/useTicks'
import type { Content } from './versions/compare'
import { editsSince } from './versions/edits'

/** What is sent of a bill: the header with the changed lines. */
export type BillPayload<Header, Line> = Header & LineChanges<Line> & { details: [] }

/**
 * What is sent is completed in a copy: sending changes nothing on the screen. Lines that were opened, and are as they were
 * `before`, don't travel.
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

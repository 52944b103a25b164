import { isLive, usualKey, type BillLine } from './lines'
import { isSameFigure, ROUNDING } from './figures'
import type { MergeRules } from './merge'
import { finderIn, linesIn, valueOf } from './versions'

/** How the server's lines are known again where it has given them ids. */
export interface Recognition<Line extends BillLine> extends Pick<MergeRules<Line>, 'innerLines' | 'figures'> {
  keyOf: (line: Line) => string
  /** The server's bill is a copy, or a new one: all of its lines have other ids. */
  isOther?: boolean
  /** What was sent is in it: a line with other amounts is what others have made of it. */
  isStored?: boolean
}

/**
 * Gives the server's lines the keys that they have here. Stored ones are known by their ids. Those that it has made of
 * what was sent are known by their goods and amounts: others may have added the same goods.
 */
export function recognise<Line extends BillLine>(
  theirs: readonly Line[],
  mine: readonly Line[],
  sent: readonly Line[],
  { keyOf, innerLines, figures, isOther, isStored }: Recognition<Line>,
): void {
  const known = new Map([...sent, ...mine].flatMap(({ id, uuid }) => (id ? [[id, uuid]] : [])))
  const made = new Map<string, Line[]>()
  for (const line of sent) {
    if (!isLive(line) || (line.id && !isOther)) continue
    made.set(keyOf(line), [...(made.get(keyOf(line)) ?? []), line])
  }
  const isAsSent = (line: Line) => (own: Line) =>
    (figures?.amounts ?? []).every((name) =>
      isSameFigure(valueOf(own, name) || 0, valueOf(line, name) || 0, ROUNDING),
    )
  const unknown = theirs.filter(({ id }) => !known.has(id ?? ''))
  const keys = new Map<Line, string>()
  for (const isExact of isOther || isStored ? [true, false] : [true]) {
    for (const line of unknown) {
      if (keys.has(line)) continue
      const alike = made.get(keyOf(line)) ?? []
      const place = isExact ? alike.findIndex(isAsSent(line)) : 0
      const [own] = place < 0 ? [] : alike.splice(place, 1)
      if (own) keys.set(line, own.uuid)
    }
  }
  const [now, before] = [finderIn(mine), finderIn(sent)]
  for (const line of theirs) {
    const uuid = known.get(line.id ?? '') ?? keys.get(line)
    if (!uuid) continue
    line.uuid = uuid
    if (!innerLines) continue
    const inner = [line, now(line) ?? {}, before(line) ?? {}].map((version) => linesIn(version, innerLines))
    recognise(inner[0] ?? [], inner[1] ?? [], inner[2] ?? [], { keyOf: usualKey, isOther, isStored })
  }
}

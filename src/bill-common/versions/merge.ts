import { isLive, liveLines, type BillLine } from '../lines'
import { finderIn, linesIn, pick, type Content } from './compare'
import { isRecord, isSame, valueOf } from '@/core/pure/records'
import { editsSince } from './edits'
import { gather, haveSameAmounts, rulesOf, spread, UNIT, type Fields } from './figures'
import { mergeLine, type MergeRules } from './mergeLine'
import { arrivedFields, baseOf, changedByEach, changedByOthers, type Before, type Versions } from './sides'

// Merges the changes that several people have made to one bill. A change by one side is stored. If both sides have
// changed the same field, or the same group of figures, in different ways, the user decides.

/** A line as the server has it, and the fields to name of it in a message. `UNIT` stands for its whole amount. */
export interface ChangedLine {
  line: BillLine
  fields: readonly string[]
}

interface MergedLines<Line> {
  lines: Line[]
  /** Lines with changes that the server doesn't have, removed ones included. */
  edited: Line[]
  /** The user's versions of lines whose changes can't be stored any more. */
  lost: BillLine[]
  /** Lines in which both sides have changed the same. `lines` has the user's versions of them. */
  contested: ChangedLine[]
}

export interface Merged<Header, Line> extends MergedLines<Line> {
  header: Header
  isHeaderEdited: boolean
  /** The header fields that both sides have changed. */
  contestedFields: string[]
}

function mergeLines<Line extends BillLine>(
  mine: readonly Line[],
  theirs: readonly Line[],
  { read, sent = [] }: Before<readonly Line[]>,
  rules: MergeRules<Line>,
  hasArrived: boolean,
  keyOf?: (line: Line) => string,
): MergedLines<Line> {
  const { innerLines } = rules
  const figures = rulesOf(rules.figures)
  const [mineOf, theirsOf] = [finderIn(mine), finderIn(theirs)]
  const [readOf, sentOf] = [finderIn(read), finderIn(sent)]
  const isEdited = editsSince({ lines: read })
  const edited: Line[] = []
  const lost: BillLine[] = []
  const contested: ChangedLine[] = []
  function keep(line: Line): Line[] {
    edited.push(line)
    return [line]
  }

  /** A line that the user has, and the server doesn't. */
  function mergeMissing(own: Line): Line[] {
    if (!own.id && !readOf(own)) return keep(own)
    // Others have deleted it, or the server has made one line of it and another.
    if (own.changeType && isLive(own) && isEdited(own)) lost.push(own)
    return []
  }

  /** A line that the user has removed. It stays if others have changed its amount. */
  function mergeRemoved(own: Line, stored: Line, before: Before<Line>): Line[] {
    const versions = {
      theirs: spread(stored),
      read: spread(before.read),
      sent: before.sent && spread(before.sent),
    }
    // In a copy of the bill all lines have other ids, and nobody else has changed them.
    if (before.read.id === stored.id && changedByOthers(versions, figures).some(figures.isAmount)) {
      lost.push(own)
      return [stored]
    }
    return keep({ ...own, id: stored.id })
  }

  /** The server's line with the user's changes to its inner lines. */
  function mergeInner(own: Line, stored: Line, before: Before<Line>, field: string): Line {
    const innerBefore = {
      read: linesIn(before.read, field),
      sent: before.sent && linesIn(before.sent, field),
    }
    const inner = mergeLines(linesIn(own, field), linesIn(stored, field), innerBefore, {}, hasArrived)
    lost.push(...inner.lost)
    if (inner.contested.length) contested.push({ line: stored, fields: [] })
    return inner.edited.length ? { ...stored, [field]: inner.lines } : stored
  }

  function merge(own: Line): Line[] {
    const stored = theirsOf(own)
    if (!stored) return mergeMissing(own)
    const sentLine = sentOf(own)
    const before = { read: readOf(own) ?? sentLine ?? own, sent: sentLine }
    if (!isLive(own)) return mergeRemoved(own, stored, before)
    const theirLine = innerLines ? mergeInner(own, stored, before, innerLines) : stored
    const isInnerEdited = theirLine !== stored
    // Drawing a line may complete its fields. Without a mark the user has typed nothing.
    if (!own.changeType && !sentLine?.changeType) return isInnerEdited ? keep(theirLine) : [stored]
    const merged = mergeLine({ mine: own, theirs: theirLine, ...before }, rules, hasArrived)
    if (merged.lost.length) lost.push({ ...stored, ...pick(own, merged.lost) })
    if (merged.contested.length) contested.push({ line: stored, fields: merged.contested })
    return merged.isEdited || isInnerEdited ? keep(merged.line) : [stored]
  }

  const merged = mine.flatMap(merge)
  const addedGoods = new Set(keyOf && merged.filter((line) => line.changeType === 'add').map(keyOf))

  /** A line that the server has, and the user doesn't. */
  function mergeUnknown(line: Line): Line[] {
    const before = readOf(line)
    const sentLine = sentOf(line)
    const wasAdded = sentLine?.changeType === 'add'
    // After a save with an answer, `read` is the version that was sent: its new lines have no ids.
    const isOwn = (before && !before.id) || (wasAdded && hasArrived)
    if (isOwn) {
      // The user has removed the line since it was sent, so it is still to be deleted. It stays if others have changed
      // its amount.
      const removed = { ...line, changeType: 'del' as const }
      if (haveSameAmounts(before ?? sentLine ?? line, line, rules.figures)) return keep(removed)
      lost.push(removed)
      return [line]
    }
    // Both sides have added the same goods: the user may join the two lines, or remove one.
    const isTwin = !before && keyOf && addedGoods.has(keyOf(line))
    if (wasAdded || isTwin) contested.push({ line, fields: [UNIT] })
    return [line]
  }

  const others = theirs.filter((line) => !mineOf(line)).flatMap(mergeUnknown)
  return { lines: edited.length ? [...merged, ...others] : [...theirs], edited, lost, contested }
}

/** Whether the server has stored any figure or deletion of a request without an answer. */
function hasArrivedInPart<Line extends BillLine>(
  theirs: readonly Line[],
  { read, sent = [] }: Before<readonly Line[]>,
  { figures }: MergeRules<Line>,
): boolean {
  const rules = rulesOf(figures)
  const [readOf, theirsOf] = [finderIn(read), finderIn(theirs)]
  return sent.some((line) => {
    const [before, now] = [readOf(line), theirsOf(line)]
    if (line.changeType === 'del') return before !== undefined && !now
    if (line.changeType !== 'edit' || !before || !now) return false
    const versions = { theirs: spread(now), read: spread(before), sent: spread(line) }
    return arrivedFields(versions, rules).some(rules.isFigure)
  })
}

/** Returns the bill that was read, with what has arrived of edits that were sent without an answer. */
export function withArrived<Header extends object, Line extends BillLine>(
  theirs: Content<Header, Line>,
  { read, sent }: Required<Before<Content<Header, Line>>>,
  { figures }: MergeRules<Line>,
): Content<Header, Line> {
  const rules = rulesOf(figures)
  const [theirsOf, sentOf] = [finderIn(theirs.lines), finderIn(sent.lines)]
  const headers = { theirs: theirs.header, read: read.header, sent: sent.header }
  return {
    header: baseOf(headers as Omit<Versions<Fields>, 'mine'>, rulesOf()) as Header,
    lines: read.lines.map((line) => {
      const [now, edited] = [theirsOf(line), sentOf(line)]
      if (!now || !edited) return line
      return gather(baseOf({ theirs: spread(now), read: spread(line), sent: spread(edited) }, rules))
    }),
  }
}

/** Returns the id of the entry that a header field names, or its plain value. */
function choiceIn(header: object, name: string): unknown {
  const value = valueOf(header, name)
  // Servers may send null for a switch that is off.
  if (value === false) return null
  return isRecord(value) ? value.id : value
}

interface SupplierChanges {
  /** The header fields that the user has changed along with the supplier; none if he has kept him. */
  own: readonly string[]
  /** The same for the others. */
  others: readonly string[]
  /** The user has picked goods that aren't among his lines yet. */
  isPicking: boolean
}

/**
 * Returns the side from which both the supplier and the lines come, after a change of the supplier:
 *
 * - The bill had no lines, and only one side has some now. The other side gives nothing up.
 * - A side has cleared the lines for its supplier. If both have, the user's choice counts.
 *
 * Undefined if the lines were kept: then they fit both suppliers, and the lines of both sides stay.
 */
function leadingSide(
  { mine, theirs, read }: Record<'mine' | 'theirs' | 'read', Content>,
  { own, others, isPicking }: SupplierChanges,
): 'mine' | 'theirs' | undefined {
  const hasLines = ({ lines }: Content) => lines.some(isLive)
  const [haveMine, haveTheirs] = [isPicking || hasLines(mine), hasLines(theirs)]
  if (!hasLines(read) && haveMine !== haveTheirs) return haveMine ? 'mine' : 'theirs'
  const hasCleared = ({ lines }: Content) => !read.lines.some(finderIn(liveLines(lines)))
  if (own.length && hasCleared(mine)) return 'mine'
  if (others.length && hasCleared(theirs)) return 'theirs'
}

/** Fits lines and header together after a change of the supplier: no goods of one get into an order to another. */
function fitLines<Header extends object, Line extends BillLine>(
  merged: Merged<Header, Line>,
  versions: Record<'mine' | 'theirs' | 'read', Content<Header, Line>>,
  changes: SupplierChanges,
): Merged<Header, Line> {
  const { mine, theirs } = versions
  const { own, others, isPicking } = changes
  const { header, lines, edited, lost, contested, contestedFields } = merged
  const ownOf = finderIn(liveLines(mine.lines))
  const isTheirs = (line: Line) => isLive(line) && !ownOf(line)
  const isAdded = ({ changeType }: Line) => changeType === 'add'
  const [theirLines, added] = [lines.filter(isTheirs), lines.filter(isAdded)]
  const side = leadingSide(versions, changes)

  /** Users who have only looked aren't told of another supplier. */
  const isConcerned = own.length > 0 || added.length > 0 || lost.length > 0 || isPicking
  const told = {
    ...merged,
    contestedFields: [...contestedFields, ...(isConcerned ? others : []), ...(side === 'theirs' ? own : [])],
    // If the user has changed the supplier, he hears of all lines of the others, so his removed ones need no mention.
    ...(own.length && {
      lost: liveLines(lost),
      contested: [...contested, ...theirLines.map((line) => ({ line, fields: [UNIT] }))],
    }),
  }

  if (side === 'mine') {
    const removed = theirLines.map((line) => ({ ...line, changeType: 'del' as const }))
    return {
      ...told,
      header: { ...header, ...pick(mine.header, others) },
      lines: [...lines.filter((line) => !isTheirs(line)), ...removed],
      edited: [...edited, ...removed],
    }
  }
  if (side === 'theirs') {
    const isKept = (line: Line) => !isAdded(line)
    return {
      ...told,
      header: { ...header, ...pick(theirs.header, own) },
      lines: lines.filter(isKept),
      edited: edited.filter(isKept),
      lost: [...told.lost, ...added],
    }
  }
  return told
}

/** Facts about a bill that its family's rules don't tell. */
interface BillFacts<Line> {
  /** Tells goods apart that both sides have added. */
  keyOf?(line: Line): string
  /** The header fields on which the lines depend, such as the supplier. */
  basis?: ReadonlySet<string>
  /** The user has picked goods that join the lines only after the server has stored them. */
  isPicking?: boolean
}

/** Returns the server's bill with the user's changes. */
export function mergeBills<Header extends object, Line extends BillLine>(
  mine: Content<Header, Line>,
  theirs: Content<Header, Line>,
  { read, sent }: Before<Content<Header, Line>>,
  rules: MergeRules<Line>,
  { keyOf, basis, isPicking = false }: BillFacts<Line> = {},
): Merged<Header, Line> {
  const lines = { read: read.lines, sent: sent?.lines }
  const hasArrived = hasArrivedInPart(theirs.lines, lines, rules)
  const headers: Versions<object> = {
    mine: mine.header,
    theirs: theirs.header,
    read: read.header,
    sent: sent?.header,
  }
  const { own, others } = changedByEach(headers as Versions<Fields>, rulesOf(), hasArrived)
  const merged = {
    header: { ...theirs.header, ...pick(mine.header, own) },
    isHeaderEdited: own.length > 0,
    // An empty field on the server is nobody's work.
    contestedFields: own.filter(
      (name) => others.includes(name) && !isSame(valueOf(theirs.header, name), null),
    ),
    ...mergeLines(mine.lines, theirs.lines, lines, rules, hasArrived, keyOf),
  }
  /** Whether the lines depend on a field, and the two sides have different entries in it. */
  const isBasis = (name: string) =>
    basis?.has(name) && !isSame(choiceIn(mine.header, name), choiceIn(theirs.header, name))
  // Other records belong to the supplier for whom they were chosen, such as a contact person. Memos and dates don't.
  const isRecordIn = (name: string) => [mine, theirs].some(({ header }) => isRecord(valueOf(header, name)))
  const withSupplier = (changed: string[]) =>
    changed.some(isBasis) ? changed.filter((name) => isBasis(name) || isRecordIn(name)) : []
  const changes = { own: withSupplier(own), others: withSupplier(others), isPicking }
  return fitLines(merged, { mine, theirs, read }, changes)
}

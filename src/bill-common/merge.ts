import {
  gather,
  has,
  isSameFigure,
  namesIn,
  rulesFor,
  spread,
  UNIT,
  type Fields,
  type LineFigures,
} from './figures'
import { isLive, type BillLine } from './lines'
import { agree, finderIn, isSame, linesIn, take, valueOf, type Content } from './versions'

// Two people change one bill. What belongs together is a group, and one rule holds for all groups: where one side has
// changed it, that side's is right; where both have done so, the user decides.

/** What a family knows of its lines. */
export interface MergeRules<Line extends BillLine> {
  /** The field of a line that holds lines of its own, such as the materials of finished goods. */
  innerLines?: string
  figures?: LineFigures
  /** Whether the figures of a line hold, such as those of goods that were weighed: others that were typed are lost. */
  fixesFigures?(line: Line): boolean
}

/** What came before the user's present version: the server's as it was read, and what was sent since. */
interface Before<Version> {
  read: Version
  sent: Version
}

/** What both have changed in a line, as the server has it. The user's version stays until he has decided. */
export interface Contested<Line> {
  line: Line
  fields: readonly string[]
}

interface MergedLines<Line> {
  lines: Line[]
  /** Those that hold something which the server doesn't have, or are still to be deleted. */
  edited: Line[]
  /** Those with edits that can't be stored any more, for what others have made of them. */
  gone: BillLine[]
  contested: Contested<Line>[]
}

export interface Merged<Header, Line> extends MergedLines<Line> {
  header: Header
  isHeaderEdited: boolean
  /** The fields of the header that both have changed. */
  contestedFields: string[]
}

const isAny = (names: readonly string[], of: readonly string[]) => names.some((name) => of.includes(name))

/** The user's version, the server's, the one that was read, and the one that was sent since. */
type Four = [Fields, Fields, Fields, Fields]
const spreadAll = (lines: [object, object, object, object]) =>
  lines.map((line) => spread(line as Fields)) as Four

/**
 * What each side has changed since they last agreed. Nobody has to know whether a request has arrived: what the server
 * has of it tells.
 */
function sidesOf(
  [mine, theirs, read, sent]: Four,
  { amounts, terms, changesIn }: ReturnType<typeof rulesFor>,
) {
  const groupOf = (name: string) => (amounts.includes(name) ? amounts : terms.includes(name) ? terms : [name])
  const isSent = (name: string) => !agree(name, sent, read)
  const arrived = namesIn(sent, theirs).filter((name) => isSent(name) && has(name, theirs, sent, read))
  const sinceSent = changesIn(theirs, sent)
  const moved = changesIn(theirs, read).filter(
    (name) => sinceSent.includes(name) && !has(name, theirs, sent, read) && !isAny(groupOf(name), arrived),
  )
  const [typed, typedSince] = [changesIn(mine, read), changesIn(mine, sent)]
  // Marks that change by themselves are no proof.
  const hasArrived = arrived.some((name) => groupOf(name).length > 1 || typeof sent[name] !== 'number')
  const own = namesIn(mine, theirs).filter((name) => {
    const group = groupOf(name)
    const isStored = isAny(group, arrived) || (hasArrived && isAny(group, moved))
    return (isStored ? typedSince : typed).includes(name)
  })
  return { own, moved }
}

/** A line that both may have changed. */
function mergeLine<Line extends BillLine>(
  versions: { mine: Line; theirs: Line } & Before<Line>,
  rules: MergeRules<Line>,
): { line: Line; isEdited: boolean; contested: string[]; lost: string[] } {
  const { fixesFigures, innerLines = '' } = rules
  const figures = rulesFor(rules.figures)
  const { amounts, terms, typeIn } = figures
  const flat = spreadAll([versions.mine, versions.theirs, versions.read, versions.sent])
  for (const fields of flat) delete fields[innerLines]
  const [mine, theirs, read] = flat
  const sides = sidesOf(flat, figures)
  const differs = (name: string) => !has(name, theirs, mine, read) && !isSameFigure(mine[name], theirs[name])
  const isFigure = (name: string) => amounts.includes(name) || terms.includes(name)

  const isFixed = fixesFigures?.(versions.theirs) && !fixesFigures(versions.read)
  const isOvertaken = (name: string) => isFixed && isFigure(name)
  const own = sides.own.filter((name) => !isOvertaken(name))
  // Who has fixed the figures himself since then knows.
  const isTold = !fixesFigures?.(versions.mine)
  const lost = sides.own.filter((name) => isTold && isOvertaken(name) && differs(name))
  const { moved } = sides
  if (!own.some(differs)) return { line: versions.theirs, isEdited: false, contested: [], lost }

  const [mineCounts, minePrices] = [isAny(amounts, own), isAny(terms, own)]
  const [theyCount, theyPrice] = [isAny(amounts, moved), isAny(terms, moved)]
  const areBoth = (group: readonly string[]) =>
    isAny(group, own) && isAny(group, moved) && group.some(differs)
  /** A price is for one of its unit, and a money for what there was when it was typed. */
  const isPaidFor = () => moved.includes(UNIT) || rules.figures?.isPaidFor?.(versions.mine)
  const isTorn = (minePrices && theyCount && isPaidFor()) || (theyPrice && own.includes(UNIT))
  const isTaken = areBoth(amounts) || areBoth(terms) || isTorn

  const isMine = mineCounts || minePrices
  const isJoined = isMine && !isTaken && (theyCount || theyPrice)
  const [start, counted] = isMine && !(isJoined && theyPrice) ? [mine, theirs] : [theirs, mine]
  const joined = isJoined ? typeIn(start, counted) : start
  /** What has followed from the figures of both is neither side's. */
  const beside = (names: readonly string[]) =>
    names.filter((name) => !isFigure(name) && (!isJoined || agree(name, joined, start)))
  const fields = {
    ...joined,
    ...take(theirs, beside(moved)),
    ...take(mine, beside(own)),
    ...(innerLines && { [innerLines]: valueOf(versions.theirs, innerLines) }),
    id: versions.theirs.id,
    changeType: 'edit',
  }
  // Whoever has emptied a field, or never keeps it, has nothing to lose.
  const isLost = (name: string) => moved.includes(name) && differs(name) && !isSame(theirs[name], null)
  const contested = [...(isTaken ? moved.filter(isFigure) : []), ...beside(own).filter(isLost)]
  return { line: gather<Line>(fields), isEdited: true, contested, lost }
}

/** Whether others have changed an amount of a line. The server itself completes those that it has just made. */
function isRecounted<Line extends BillLine>(
  theirs: Line,
  { read, sent }: Before<Line>,
  rules: MergeRules<Line>,
): boolean {
  const figures = rulesFor(rules.figures)
  const { moved } = sidesOf(spreadAll([theirs, theirs, read, sent]), figures)
  return read.id === theirs.id && isAny(figures.amounts, moved)
}

function mergeLines<Line extends BillLine>(
  mine: readonly Line[],
  theirs: readonly Line[],
  before: Before<readonly Line[]>,
  rules: MergeRules<Line>,
  keyOf?: (line: Line) => string,
): MergedLines<Line> {
  const { innerLines } = rules
  const [mineOf, theirsOf] = [finderIn(mine), finderIn(theirs)]
  const [readOf, sentOf] = [finderIn(before.read), finderIn(before.sent)]
  const edited: Line[] = []
  const gone: BillLine[] = []
  const contested: Contested<Line>[] = []
  function keep(line: Line): Line[] {
    edited.push(line)
    return [line]
  }

  function merge(own: Line): Line[] {
    const line = theirsOf(own)
    if (!line) {
      if (own.id && own.changeType === 'edit') gone.push(own)
      // A new line that was stored, and isn't there, has become part of another one.
      return own.id || readOf(own) ? [] : keep(own)
    }
    const sent = sentOf(own) ?? own
    const versions = { read: readOf(own) ?? sent, sent }
    if (!isLive(own)) {
      // A copy of the bill has it under an id of its own.
      if (!isRecounted(line, versions, rules)) return keep({ ...own, id: line.id })
      gone.push(own)
      return [line]
    }
    let held = line
    if (innerLines) {
      const inner = { read: linesIn(versions.read, innerLines), sent: linesIn(sent, innerLines) }
      const parts = mergeLines(linesIn(own, innerLines), linesIn(line, innerLines), inner, {})
      if (parts.edited.length) held = { ...line, [innerLines]: parts.lines }
      gone.push(...parts.gone)
      if (parts.contested.length) contested.push({ line, fields: [] })
    }
    // Fields that nobody has typed in may complete themselves when they are drawn.
    if (!(own.changeType || sent.changeType)) return held === line ? [line] : keep(held)
    const merged = mergeLine({ mine: own, theirs: held, ...versions }, rules)
    if (merged.lost.length) gone.push({ ...line, ...take(own, merged.lost) })
    if (merged.contested.length) contested.push({ line, fields: merged.contested })
    return merged.isEdited || held !== line ? keep(merged.line) : [line]
  }

  const merged = mine.flatMap(merge)
  const added = new Set(keyOf && merged.filter((line) => line.changeType === 'add').map(keyOf))
  const others = theirs
    .filter((line) => !mineOf(line))
    .flatMap((line) => {
      const sent = sentOf(line)
      // A new one that was sent, and removed since, is still to be deleted. Stored ones are marked when removed.
      if (sent && !sent.id) return keep({ ...line, changeType: 'del' })
      // Both have added the same goods: whoever sees that can put them together.
      if (!readOf(line) && keyOf && added.has(keyOf(line))) contested.push({ line, fields: [UNIT] })
      return [line]
    })
  return { lines: edited.length ? [...merged, ...others] : [...theirs], edited, gone, contested }
}

/** The server's bill, and on top of it what the user has changed. */
export function mergeBills<Header extends object, Line extends BillLine>(
  mine: Content<Header, Line>,
  theirs: Content<Header, Line>,
  { read, sent }: Before<Content<Header, Line>>,
  rules: MergeRules<Line>,
  keyOf?: (line: Line) => string,
): Merged<Header, Line> {
  const headers = [mine, theirs, read, sent].map(({ header }) => header) as Four
  const { own, moved } = sidesOf(headers, rulesFor())
  const edits = own.filter((name) => !has(name, theirs.header, mine.header, read.header))
  return {
    header: { ...theirs.header, ...take(mine.header, edits) },
    isHeaderEdited: edits.length > 0,
    contestedFields: edits.filter(
      (name) => moved.includes(name) && !isSame(valueOf(theirs.header, name), null),
    ),
    ...mergeLines(mine.lines, theirs.lines, { read: read.lines, sent: sent.lines }, rules, keyOf),
  }
}

import { isLive, type BillLine } from '../lines'
import { finderIn, linesIn, take, valueOf, type Content } from './compare'
import { isSame } from '@/core/pure/records'
import { editsSince } from './edits'
import { rulesOf, spread, UNIT, type Fields } from './figures'
import { mergeLine, type MergeRules } from './mergeLine'
import { arrivedOf, changedByOthers, sidesOf, type Before, type Versions } from './sides'

// Several people change one bill. Fields that belong together are a group, and one rule holds for all groups: a change
// that one side has made is stored; where both have made one, and not the same, the user decides.

/** A line as the server has it, with the fields in which it differs from what the user has made of it. */
export interface ChangedLine {
  line: BillLine
  fields: readonly string[]
}

interface MergedLines<Line> {
  lines: Line[]
  /** Lines that hold something which the server doesn't have, or are still to be deleted. */
  edited: Line[]
  /** The user's versions of lines in which something can't be stored any more, for what others have made of them. */
  lost: BillLine[]
  /** Lines of which both have changed the same. They hold what the user has typed, until he has decided. */
  contested: ChangedLine[]
}

export interface Merged<Header, Line> extends MergedLines<Line> {
  header: Header
  isHeaderEdited: boolean
  /** The fields of the header that both have changed. */
  contestedFields: string[]
}

function mergeLines<Line extends BillLine>(
  mine: readonly Line[],
  theirs: readonly Line[],
  before: Before<readonly Line[]>,
  rules: MergeRules<Line>,
  hasArrived: boolean,
  keyOf?: (line: Line) => string,
): MergedLines<Line> {
  const { innerLines } = rules
  const figures = rulesOf(rules.figures)
  const [mineOf, theirsOf] = [finderIn(mine), finderIn(theirs)]
  const [readOf, sentOf] = [finderIn(before.read), finderIn(before.sent ?? [])]
  const isEdited = editsSince({ lines: before.read })
  const edited: Line[] = []
  const lost: BillLine[] = []
  const contested: ChangedLine[] = []
  function keep(line: Line): Line[] {
    edited.push(line)
    return [line]
  }

  function merge(own: Line): Line[] {
    const line = theirsOf(own)
    if (!line) {
      if (own.id && own.changeType === 'edit' && isEdited(own)) lost.push(own)
      // A new line that was stored, and isn't there, has become part of another one.
      return own.id || readOf(own) ? [] : keep(own)
    }
    const sent = sentOf(own)
    const versions = { read: readOf(own) ?? sent ?? own, sent }
    if (!isLive(own)) {
      const changed = changedByOthers(
        { theirs: spread(line), read: spread(versions.read), sent: sent && spread(sent) },
        figures,
      )
      // Goods that others have counted anew stay. In a copy of the bill all lines have other ids.
      if (versions.read.id === line.id && changed.some(figures.isAmount)) {
        lost.push(own)
        return [line]
      }
      return keep({ ...own, id: line.id })
    }
    let held = line
    if (innerLines) {
      const inner = {
        read: linesIn(versions.read, innerLines),
        sent: sent && linesIn(sent, innerLines),
      }
      const parts = mergeLines(linesIn(own, innerLines), linesIn(line, innerLines), inner, {}, hasArrived)
      if (parts.edited.length) held = { ...line, [innerLines]: parts.lines }
      lost.push(...parts.lost)
      if (parts.contested.length) contested.push({ line, fields: [] })
    }
    // Fields that nobody has typed in may complete themselves when they are drawn.
    if (!own.changeType && !sent?.changeType) return held === line ? [line] : keep(held)
    const merged = mergeLine({ mine: own, theirs: held, ...versions }, rules, hasArrived)
    if (merged.lost.length) lost.push({ ...line, ...take(own, merged.lost) })
    if (merged.contested.length) contested.push({ line, fields: merged.contested })
    return merged.isEdited || held !== line ? keep(merged.line) : [line]
  }

  const merged = mine.flatMap(merge)
  const added = new Set(keyOf && merged.filter((line) => line.changeType === 'add').map(keyOf))
  const others = theirs
    .filter((line) => !mineOf(line))
    .flatMap((line) => {
      const before = readOf(line)
      const isSent = sentOf(line)?.changeType === 'add'
      // A new line that was stored, and removed since, is still to be deleted. Stored ones are marked when removed.
      if ((before && !before.id) || (isSent && hasArrived)) return keep({ ...line, changeType: 'del' })
      // Others may have added the same goods: whoever sees that can put them together, or remove his own again.
      const isTwin = !before && keyOf && added.has(keyOf(line))
      if (isSent || isTwin) contested.push({ line, fields: [UNIT] })
      return [line]
    })
  return { lines: edited.length ? [...merged, ...others] : [...theirs], edited, lost, contested }
}

/** Whether the server has done any of what a request without an answer has asked for. */
function hasArrived<Line extends BillLine>(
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
    return arrivedOf(versions, rules).some(rules.isFigure)
  })
}

/** The server's bill, and on top of it what the user has changed. `keyOf` tells goods apart that both have added. */
export function mergeBills<Header extends object, Line extends BillLine>(
  mine: Content<Header, Line>,
  theirs: Content<Header, Line>,
  { read, sent }: Before<Content<Header, Line>>,
  rules: MergeRules<Line>,
  keyOf?: (line: Line) => string,
): Merged<Header, Line> {
  const lines = { read: read.lines, sent: sent?.lines }
  const isThere = hasArrived(theirs.lines, lines, rules)
  const headers: Versions<object> = {
    mine: mine.header,
    theirs: theirs.header,
    read: read.header,
    sent: sent?.header,
  }
  const { own, others } = sidesOf(headers as Versions<Fields>, rulesOf(), isThere)
  return {
    header: { ...theirs.header, ...take(mine.header, own) },
    isHeaderEdited: own.length > 0,
    contestedFields: own.filter(
      (name) => others.includes(name) && !isSame(valueOf(theirs.header, name), null),
    ),
    ...mergeLines(mine.lines, theirs.lines, lines, rules, isThere, keyOf),
  }
}

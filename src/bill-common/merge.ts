import { deepCopy } from '@/core/pure/records'
import { isLive, usualKey, type BillLine } from './lines'
import { agree, finderIn, isContent, linesIn, take, valueOf, type Content } from './versions'

/** What came before the user's present version: the server's as it was read, and what was sent since. */
interface Before<Version> {
  read: Version
  sent: Version
}

/** What a family knows of its lines. */
export interface MergeRules<Line extends BillLine> {
  /** The field of a line that holds lines of its own, such as the materials of finished goods. */
  innerLines?: string
  /** Makes right what follows from other figures, when the server has changed some of them and the user others. */
  settleLine?(line: Line): void
  /** Makes moneys follow an amount that the user has typed, in a line whose price others have changed. */
  changeAmount?(line: Line): void
  /** Whether the figures of a line hold, such as those of goods that were weighed: others that were typed are lost. */
  fixesFigures?(line: Line): boolean
}

interface MergedLines<Line> {
  lines: Line[]
  /** Those that hold something which the server doesn't have, or are still to be deleted. */
  edited: Line[]
  /** Those with edits that can't be stored any more, for what others have made of them. */
  gone: BillLine[]
}

interface Merged<Header, Line> extends MergedLines<Line> {
  header: Header
  isHeaderEdited: boolean
}

/** Whether the server has stored anything of what was sent. Of the figures beside that it may have made others. */
function isStored(theirs: object, { read, sent }: Before<object>, except?: string): boolean {
  // An entry that was chosen from a list may tell more than the server keeps of it.
  const hasArrived = (name: string) =>
    agree(name, sent, theirs, true) || (!agree(name, read, theirs) && agree(name, theirs, sent, true))
  return Object.keys({ ...theirs, ...sent }).some(
    (name) => name !== except && isContent(name) && !agree(name, read, sent) && hasArrived(name),
  )
}

/**
 * The fields in which the user wants something else than the server has. Nobody has to know whether the request has
 * arrived: what was typed since then counts, and so does what the server still has as it was before.
 */
function editsOf(mine: object, theirs: object, before: Before<object>, except?: string): string[] {
  const { read, sent } = before
  const hasArrived = isStored(theirs, before, except)
  return Object.keys({ ...theirs, ...mine }).filter((name) => {
    if (name === except || !isContent(name) || agree(name, mine, theirs, true)) return false
    if (!agree(name, mine, sent)) return true
    return !agree(name, mine, read) && (!hasArrived || agree(name, theirs, read))
  })
}

/** Some servers write figures as texts. */
const isFigure = (name: string, value: unknown) =>
  typeof value === 'number' || (typeof value === 'string' && /amount|price|money|tax/i.test(name))

/** What is counted or typed of the goods themselves, not what follows from that. */
const isAmount = (name: string) => /^(bus(Unit|Fact)\w*|check\w*|fact|food)?(amount|count)\d?$/i.test(name)

/** The amount in the goods' second unit, in a record of its own or beside the first one. */
const isSecondAmount = (name: string) => /^(additional|assistUnitAmount)$/.test(name)

/** What is written beside the figures. Units and second amounts, which are records, belong to them. */
const isRemark = (name: string, value: unknown) => typeof value === 'string' && !isFigure(name, value)

/** By what the moneys of an amount are found. */
const isTerm = (name: string) => /price|^tax$|^sendTaxes$|^giftFlag$/i.test(name)

const isUnit = (name: string) => /unit(DTO)?$/i.test(name)

/** A line in which the user has changed some fields, and the server maybe others. */
function joinLine<Line extends BillLine>(
  mine: Line,
  theirs: Line,
  { read, sent }: Before<Line>,
  edits: readonly string[],
  { settleLine, changeAmount }: MergeRules<Line>,
): Line {
  const names = Object.keys(theirs).filter(isContent)
  const figures = names.filter((name) => isFigure(name, valueOf(theirs, name)))
  const units = names.filter(isUnit)
  const haveChanged = (name: string) => !agree(name, theirs, read) && !agree(name, theirs, sent)
  const changed = edits.filter((name) => figures.includes(name))
  // Amounts mean nothing without their unit: where one side has changed that, and the other one any of them, all stay as
  // the user has seen them.
  const isMisread = units.some((unit) =>
    edits.includes(unit) ? figures.some(haveChanged) : haveChanged(unit) && changed.length,
  )
  // So they do where both have changed the same: moneys follow from prices and amounts.
  const isTorn = !settleLine && changed.some(haveChanged)
  // Where there was no amount yet, another price has left the moneys at 0.
  const isRepriced = changed.some(isAmount) && names.some((name) => isTerm(name) && haveChanged(name))
  if ((isTorn || isRepriced) && !isMisread && changeAmount && !edits.some(isTerm)) {
    // As if it was typed in their line.
    const typed = edits.filter((name) => isAmount(name) || !haveChanged(name))
    const line: Line = deepCopy({ ...theirs, ...take(mine, typed), changeType: 'edit' })
    changeAmount(line)
    // The second amount has followed already, or was typed behind the first one.
    return Object.assign(line, take(mine, edits.filter(isSecondAmount)))
  }
  const seen = isMisread ? [...figures, ...units] : isTorn ? figures : []
  // What stands beside a line belongs to its figures.
  const besides = changed.length || isMisread ? Object.getOwnPropertySymbols(mine) : []
  const line: Line = { ...theirs, ...take(mine, [...edits, ...besides, ...seen]), changeType: 'edit' }
  settleLine?.(line)
  return line
}

/** Whether others have changed an amount of a line. The server itself completes those that it stores. */
function isRecountedByOthers(theirs: BillLine, before: Before<BillLine>, innerLines?: string): boolean {
  const { read, sent } = before
  const isNew = read.id !== theirs.id
  if (isNew || isStored(theirs, before, innerLines)) return false
  return Object.keys(theirs).some(
    (name) => isAmount(name) && !agree(name, theirs, read) && !agree(name, theirs, sent),
  )
}

/** The edits of a line that can't be stored any more, since others have fixed or recounted its goods meanwhile. */
function overtakenOf<Line extends BillLine>(
  mine: Line,
  theirs: Line,
  { read }: Before<Line>,
  edits: readonly string[],
  isRecounted: boolean,
  { fixesFigures }: MergeRules<Line>,
): string[] {
  const isFixed = fixesFigures?.(theirs) && !fixesFigures(read)
  // Neither another unit nor a money for what there was before says anything of what others have counted.
  const isMeaningless = isRecounted && (edits.some(isUnit) || (edits.some(isTerm) && !edits.some(isAmount)))
  return isFixed || isMeaningless ? edits.filter((name) => !isRemark(name, valueOf(mine, name))) : []
}

function mergeLines<Line extends BillLine>(
  mine: readonly Line[],
  theirs: readonly Line[],
  before: Before<readonly Line[]>,
  rules: MergeRules<Line>,
): MergedLines<Line> {
  const { innerLines, fixesFigures } = rules
  const [mineOf, theirsOf] = [finderIn(mine), finderIn(theirs)]
  const [readOf, sentOf] = [finderIn(before.read), finderIn(before.sent)]
  const edited: Line[] = []
  const gone: BillLine[] = []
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
    const isRecounted = isRecountedByOthers(line, versions, innerLines)
    if (!isLive(own)) {
      // A copy of the bill has it under an id of its own.
      if (!isRecounted) return keep({ ...own, id: line.id })
      gone.push(own)
      return [line]
    }
    let merged = line
    if (innerLines) {
      const inner = { read: linesIn(versions.read, innerLines), sent: linesIn(sent, innerLines) }
      const parts = mergeLines(linesIn(own, innerLines), linesIn(line, innerLines), inner, {})
      if (parts.edited.length) merged = { ...line, [innerLines]: parts.lines }
      gone.push(...parts.gone)
    }
    // Fields that nobody has typed in may complete themselves when they are drawn.
    const isMarked = own.changeType || sent.changeType
    const typed = isMarked ? editsOf(own, line, versions, innerLines) : []
    const overtaken = overtakenOf(own, line, versions, typed, isRecounted, rules)
    // Who has fixed the figures himself since then knows.
    const hasFixed = fixesFigures?.(own) && !fixesFigures(versions.read)
    if (overtaken.length && !hasFixed) gone.push({ ...line, ...take(own, overtaken) })
    const edits = typed.filter((name) => !overtaken.includes(name))
    if (edits.length) return keep(joinLine(own, merged, versions, edits, rules))
    return merged === line ? [line] : keep(merged)
  }

  const lines = [
    ...mine.flatMap(merge),
    ...theirs
      .filter((line) => !mineOf(line))
      .flatMap((line) => {
        const sent = sentOf(line)
        // A new one that was sent, and removed since, is still to be deleted. Stored ones are marked when removed.
        return sent && !sent.id ? keep({ ...line, changeType: 'del' }) : [line]
      }),
  ]
  return { lines: edited.length ? lines : [...theirs], edited, gone }
}

/** The server's bill, and on top of it what the user has changed, field by field. */
export function mergeBills<Header extends object, Line extends BillLine>(
  mine: Content<Header, Line>,
  theirs: Content<Header, Line>,
  { read, sent }: Before<Content<Header, Line>>,
  rules: MergeRules<Line>,
): Merged<Header, Line> {
  const edits = editsOf(mine.header, theirs.header, { read: read.header, sent: sent.header })
  return {
    header: { ...theirs.header, ...take(mine.header, edits) },
    isHeaderEdited: edits.length > 0,
    ...mergeLines(mine.lines, theirs.lines, { read: read.lines, sent: sent.lines }, rules),
  }
}

/**
 * Gives the server's lines the keys that they have here. Those that it has made of what was sent, such as new ones
 * and those of a copy, are known again by `keyOf`.
 */
export function recognise<Line extends BillLine>(
  theirs: readonly Line[],
  mine: readonly Line[],
  sent: readonly Line[],
  keyOf: (line: Line) => string,
  innerLines?: string,
): void {
  const known = new Map([...sent, ...mine].flatMap(({ id, uuid }) => (id ? [[id, uuid]] : [])))
  const ids = new Set(theirs.map(({ id }) => id))
  const made = new Map<string, string[]>()
  for (const line of sent) {
    if (!isLive(line) || (line.id && ids.has(line.id))) continue
    made.set(keyOf(line), [...(made.get(keyOf(line)) ?? []), line.uuid])
  }
  const [now, before] = [finderIn(mine), finderIn(sent)]
  for (const line of theirs) {
    const uuid = known.get(line.id ?? '') ?? made.get(keyOf(line))?.shift()
    if (!uuid) continue
    line.uuid = uuid
    if (!innerLines) continue
    const inner = [line, now(line) ?? {}, before(line) ?? {}].map((version) => linesIn(version, innerLines))
    recognise(inner[0] ?? [], inner[1] ?? [], inner[2] ?? [], usualKey)
  }
}

/**
 * For a message: the goods of lines, and what was to become of them: the amounts in which they differ from what is
 * `known`. Who reads it can type them again.
 */
export function namesOf(
  lines: readonly BillLine[],
  known: (line: BillLine) => BillLine | undefined,
): string[] {
  const names = lines.map((line) => {
    const isTyped = (name: string) => isAmount(name) && !agree(name, line, known(line) ?? {})
    const amounts = Object.keys(line).filter(isTyped)
    const typed = [...new Set(amounts.map((name) => String(valueOf(line, name))))].join('/')
    const fate = isLive(line) ? typed && typed + (line.unitDTO?.name ?? '') : '删除'
    return `${line.goodsDTO?.name ?? '品项'} ${fate}`.trimEnd()
  })
  return [...new Set(names)]
}

import { isRecord } from '@/core/pure/records'
import { isLive, usualKey, type BillLine } from './lines'

/** A bill at one moment. Its lines go by the same keys at all moments. */
export interface Content<Header = object, Line = BillLine> {
  /** Empty until the bill has arrived. */
  header: Header
  /** All lines in one list, removed ones included. */
  lines: Line[]
}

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
  /** Whether a line that the server has moved on still takes what the user has typed. */
  takesEdits?(line: Line): boolean
}

interface MergedLines<Line> {
  lines: Line[]
  /** Those that hold something which the server doesn't have, or are still to be deleted. */
  edited: Line[]
  /** Those that the user has edited, and somebody else has deleted. */
  gone: Line[]
}

interface Merged<Header, Line> extends MergedLines<Line> {
  header: Header
  isHeaderEdited: boolean
}

const valueOf = (record: object, name: string) => (record as Partial<Record<string, unknown>>)[name]

const isEmpty = (value: unknown): boolean =>
  typeof value === 'object' && value !== null ? !Object.keys(value).length : (value ?? '') === ''

/**
 * What was typed is text, and what is empty may be left out. `tellsMore`: of what a bill names, such as its supplier,
 * the other side knows more than the id.
 */
export function isSame(one: unknown, other: unknown, tellsMore = false): boolean {
  if (isEmpty(one) || isEmpty(other)) return isEmpty(one) && isEmpty(other)
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((entry, place) => isSame(entry, other[place], tellsMore))
  }
  if (isRecord(one) && isRecord(other)) {
    const names = Object.keys(tellsMore && !isEmpty(one.id) ? one : { ...one, ...other })
    return names.every((name) => isSame(one[name], other[name], tellsMore))
  }
  const isFigure = typeof one === 'number' || typeof other === 'number'
  return isFigure ? Number(one) === Number(other) : one === other
}

/** Key, marks and id are the client's and the server's own. */
const isContent = (name: string) => !['uuid', 'changeType', 'checked', 'id'].includes(name)

/** Whether two versions of a record have the same in a field; of what a bill names, the second one may tell more. */
const agree = (name: string, one: object, other: object, tellsMore?: boolean) =>
  isSame(valueOf(one, name), valueOf(other, name), tellsMore)

/**
 * The fields in which the user wants something else than the server has. Nobody has to know whether the request has
 * arrived: what was typed since then counts, and so does what the server still has as it was before.
 */
function editsOf(mine: object, theirs: object, { read, sent }: Before<object>, except?: string): string[] {
  const names = Object.keys({ ...theirs, ...mine }).filter((name) => name !== except && isContent(name))
  // An entry that was chosen from a list may tell more than the server keeps of it.
  const arrived = (name: string) =>
    agree(name, sent, theirs, true) || (!agree(name, read, theirs) && agree(name, theirs, sent, true))
  const isStored = names.some((name) => !agree(name, read, sent) && arrived(name))
  return names.filter((name) => {
    if (agree(name, mine, theirs, true)) return false
    if (!agree(name, mine, sent)) return true
    // Of figures that it has stored, the server may have made others.
    return !agree(name, mine, read) && (!isStored || agree(name, theirs, read))
  })
}

const take = (from: object, names: readonly (string | symbol)[]): object =>
  Object.fromEntries(names.map((name) => [name, valueOf(from, name as string)]))

/** A line in which the user has changed some fields, and the server maybe others. */
function joinLine<Line extends BillLine>(
  mine: Line,
  theirs: Line,
  { read, sent }: Before<Line>,
  edits: readonly string[],
  settleLine?: (line: Line) => void,
): Line {
  const figures = Object.keys(theirs).filter(
    (name) => isContent(name) && typeof valueOf(theirs, name) === 'number',
  )
  const changed = edits.filter((name) => figures.includes(name))
  // Moneys follow from prices and amounts: where both have changed one of them, all stay as the user has seen them.
  const isTorn = changed.some((name) => !agree(name, theirs, read) && !agree(name, theirs, sent))
  // What stands beside a line belongs to its figures.
  const besides = changed.length ? Object.getOwnPropertySymbols(mine) : []
  const kept = [...edits, ...besides, ...(isTorn && !settleLine ? figures : [])]
  const line: Line = { ...theirs, ...take(mine, kept), changeType: 'edit' }
  settleLine?.(line)
  return line
}

/**
 * Finds a line in another version of the bill. A stored one is known by its id: another line may have taken its place
 * here, under a key of its own.
 */
export function finderIn<Line extends BillLine>(lines: readonly Line[]) {
  const stored = new Map(lines.map((line) => [line.id, line]))
  const byKey = new Map(lines.map((line) => [line.uuid, line]))
  return ({ id, uuid }: BillLine): Line | undefined => (id ? stored.get(id) : undefined) ?? byKey.get(uuid)
}

const linesIn = (line: object, field: string): BillLine[] =>
  (valueOf(line, field) as BillLine[] | null | undefined) ?? []

function mergeLines<Line extends BillLine>(
  mine: readonly Line[],
  theirs: readonly Line[],
  before: Before<readonly Line[]>,
  { innerLines, settleLine, takesEdits }: MergeRules<Line>,
): MergedLines<Line> {
  const [stored, own] = [finderIn(theirs), finderIn(mine)]
  const [read, sent] = [finderIn(before.read), finderIn(before.sent)]
  const edited: Line[] = []
  const gone: Line[] = []
  function keep(line: Line): Line[] {
    edited.push(line)
    return [line]
  }

  function merge(own: Line): Line[] {
    const line = stored(own)
    if (!line) {
      if (own.id && own.changeType === 'edit') gone.push(own)
      // A new line that was stored, and isn't there, has become part of another one.
      return own.id || read(own) ? [] : keep(own)
    }
    // A copy of the bill has it under an id of its own.
    if (!isLive(own)) return keep({ ...own, id: line.id })
    if (takesEdits?.(line) === false) return [line]

    const last = sent(own) ?? own
    const versions = { read: read(own) ?? last, sent: last }
    let merged = line
    if (innerLines) {
      const inner = { read: linesIn(versions.read, innerLines), sent: linesIn(last, innerLines) }
      const parts = mergeLines(linesIn(own, innerLines), linesIn(line, innerLines), inner, {})
      if (parts.edited.length) merged = { ...line, [innerLines]: parts.lines }
    }
    // Fields that nobody has typed in may complete themselves when they are drawn.
    const isMarked = own.changeType || last.changeType
    const edits = isMarked ? editsOf(own, line, versions, innerLines) : []
    if (edits.length) return keep(joinLine(own, merged, versions, edits, settleLine))
    return merged === line ? [line] : keep(merged)
  }

  const lines = [
    ...mine.flatMap(merge),
    ...theirs
      .filter((line) => !own(line))
      .flatMap((line) => {
        const last = sent(line)
        // A new one that was sent, and removed since, is still to be deleted. Stored ones are marked when removed.
        return last && !last.id ? keep({ ...line, changeType: 'del' }) : [line]
      }),
  ]
  return { lines: edited.length ? lines : [...theirs], edited, gone }
}

/** What the server looks up for each reading: it changes without anybody working on the bill. */
const isLookedUp = (name: string) => ['storeAmount', 'storeAmountAssistUnit'].includes(name)

/** What a bill names, such as its goods, is the same as long as its id is: whatever else is told of it isn't the bill's. */
function namesTheSame(one: unknown, other: unknown): boolean {
  if (isRecord(one) && isRecord(other) && one.id && other.id) return one.id === other.id
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((entry, place) => namesTheSame(entry, other[place]))
  }
  return isSame(one, other)
}

/** Whether the server's version of a record says anything that none of the `known` ones does. */
export const isNews = (theirs: object, known: readonly object[], except?: string): boolean =>
  Object.keys(theirs).some(
    (name) =>
      isContent(name) &&
      !isLookedUp(name) &&
      name !== except &&
      !known.some((version) => namesTheSame(valueOf(version, name), valueOf(theirs, name))),
  )

function haveNews(
  theirs: readonly BillLine[],
  read: readonly BillLine[],
  mine: readonly BillLine[],
  innerLines?: string,
): boolean {
  const [stored, before, now] = [finderIn(theirs), finderIn(read), finderIn(mine)]
  const hasNewLine = theirs.some((line) => {
    const [known, own = known] = [before(line), now(line)]
    if (!known || !own) return true
    const parts = (version: BillLine) => (innerLines ? linesIn(version, innerLines) : [])
    return isNews(line, [known, own], innerLines) || haveNews(parts(line), parts(known), parts(own))
  })
  return hasNewLine || read.some((line) => !stored(line) && isLive(now(line) ?? line))
}

/**
 * What the server must say of a line that was stored while the user typed on: all that was typed since it was `read`.
 * Of the figures that follow from that, only the server knows.
 */
export const asStored = <Line extends BillLine>(mine: Line, read: Line, theirs: Line): Line => ({
  ...theirs,
  ...take(
    mine,
    Object.keys(mine).filter((name) => !agree(name, mine, read)),
  ),
})

/** Whether others have changed the bill since it was `read`, in a way that the user can't know of. */
export const hasNews = (theirs: Content, read: Content, mine: Content, innerLines?: string): boolean =>
  isNews(theirs.header, [read.header, mine.header]) ||
  haveNews(theirs.lines, read.lines, mine.lines, innerLines)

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

/** The goods of lines, for a message. */
export const namesOf = (lines: readonly BillLine[]): string[] => [
  ...new Set(lines.map(({ goodsDTO }) => goodsDTO?.name ?? '品项')),
]

import { isRecord, isSame } from '@/core/pure/records'
import { isLive, type BillLine } from '../lines'
import { agree, finderIn, isContent, linesIn, take, valueOf, type Content } from './compare'
import { UNIT } from './figures'
import type { ChangedLine } from './merge'

/** Servers count stocks anew at each reading, and note when a bill was saved: nobody has worked on it. */
const SERVERS_OWN = [
  ...['storeAmount', 'storeAmountAssistUnit', 'stockMinAmount', 'stockMaxAmount', 'theoryStockAmount'],
  ...['version', 'modifyDate', 'accountDTO'],
]

/**
 * What a bill names, such as its goods, is the same as long as its id is: whatever else is told of it isn't the bill's.
 * What was stored from here a moment ago, such as a picture, has got its id since.
 */
function namesTheSame(known: unknown, theirs: unknown): boolean {
  if (isRecord(known) && isRecord(theirs) && theirs.id) {
    return known.id ? known.id === theirs.id : isSame(known, take(theirs, Object.keys(known)))
  }
  if (Array.isArray(known) && Array.isArray(theirs)) {
    return known.length === theirs.length && known.every((entry, place) => namesTheSame(entry, theirs[place]))
  }
  return isSame(known, theirs)
}

/** The fields in which the server's version of a record says anything that none of the `known` ones does. */
export const newsOf = (theirs: object, known: readonly object[], except?: string): string[] =>
  Object.keys(theirs).filter(
    (name) =>
      isContent(name) &&
      !SERVERS_OWN.includes(name) &&
      name !== except &&
      !known.some((version) => namesTheSame(valueOf(version, name), valueOf(theirs, name))),
  )

/** What the server says of a bill, and nobody here has seen or typed. */
export interface News {
  /** Fields of the header. */
  header: string[]
  /** Lines with the fields in question. One that others have added is new from its unit on. */
  lines: ChangedLine[]
}

export const placeIn = ({ id }: BillLine, field: string): string => `${id}.${field}`

/** News as names of places, to be compared with others. */
export const placesOf = ({ header, lines }: News): string[] => [
  ...header,
  ...lines.flatMap(({ line, fields }) =>
    fields.length ? fields.map((field) => placeIn(line, field)) : [`${line.id}`],
  ),
]

function newsOfLines(
  theirs: readonly BillLine[],
  known: readonly (readonly BillLine[])[],
  innerLines = '',
): ChangedLine[] {
  const [read = []] = known
  if (!theirs.length && !read.length) return []
  const [stored, before] = [finderIn(theirs), finderIn(read)]
  const finders = known.map((lines) => finderIn(lines))
  const changed = theirs.flatMap((line): ChangedLine[] => {
    const versions = finders.flatMap((find) => find(line) ?? [])
    if (!versions.length) return [{ line, fields: [UNIT] }]
    // A new one of the user's is as the server has made it.
    if (!before(line)) return []
    const [inner = [], ...knownInner] = [line, ...versions].map((version) => linesIn(version, innerLines))
    const ofInner = placesOf({ header: [], lines: newsOfLines(inner, knownInner) })
    const fields = [...newsOf(line, versions, innerLines), ...ofInner]
    return fields.length ? [{ line, fields }] : []
  })
  const isGone = (line: BillLine) => !stored(line) && finders.every((find) => isLive(find(line) ?? line))
  const gone = read
    .filter(isGone)
    .map((line) => ({ line: { ...line, changeType: 'del' as const }, fields: [] }))
  return [...changed, ...gone]
}

/** Where the server's bill says anything that none of the `known` versions does; the first is the one that was read. */
export const newsIn = (theirs: Content, known: readonly Content[], innerLines?: string): News => ({
  header: newsOf(
    theirs.header,
    known.map(({ header }) => header),
  ),
  lines: newsOfLines(
    theirs.lines,
    known.map(({ lines }) => lines),
    innerLines,
  ),
})

/**
 * What the server must say of a bill that was saved since it was `read`: all that was typed. Of the figures that follow
 * from that, such as moneys, sums and the time of the save, only the server knows.
 */
export function afterSave(
  saved: Content,
  read: Content,
  theirs: Content,
  dateField = 'businessDate',
): Content {
  const [now, before] = [finderIn(theirs.lines), finderIn(read.lines)]
  const isFigure = (name: string) => typeof valueOf(theirs.header, name) === 'number' && name !== dateField
  return {
    header: { ...saved.header, ...take(theirs.header, Object.keys(theirs.header).filter(isFigure)) },
    lines: saved.lines.map((line) => {
      const [stored, known] = [now(line), before(line)]
      if (line.changeType !== 'edit' || !stored || !known) return line
      const typed = Object.keys(line).filter((name) => !agree(name, line, known))
      return { ...stored, ...take(line, typed) }
    }),
  }
}

/**
 * Tells whether news is worth a sight. What has changed again at each of three looks in a row is no colleague's work: the
 * server counts it, or takes it from the clock, and nothing could ever be decided about the bill.
 */
export function newsWatch(): (news: readonly string[]) => boolean {
  let told: (readonly string[])[] = []
  return (news) => {
    const isRestless = (place: string) => told.length > 1 && told.every((places) => places.includes(place))
    if (!news.length) told = []
    if (news.every(isRestless)) return false
    told = [news, ...told.slice(0, 1)]
    return true
  }
}

import { isRecord } from '@/core/pure/records'
import { isLive, type BillLine } from './lines'
import { agree, finderIn, isContent, isSame, linesIn, take, valueOf, type Content } from './versions'

/** Stocks, which change without anybody working on the bill, and the server's notes of who has saved it, and when. */
const isServersOwn = (name: string) =>
  /(store|stock)\w*Amount|^(modif|update|last)\w*(Date|Time)$|^version$|^accountDTO$/i.test(name)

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
      !isServersOwn(name) &&
      name !== except &&
      !known.some((version) => namesTheSame(valueOf(version, name), valueOf(theirs, name))),
  )

/** How news names a field of a line, or of a line in it. */
export const placeIn = ({ id }: BillLine, field: string): string => `${id}.${field}`

function newsOfLines(
  theirs: readonly BillLine[],
  known: readonly (readonly BillLine[])[],
  innerLines = '',
): string[] {
  const [read = []] = known
  if (!theirs.length && !read.length) return []
  const [stored, before] = [finderIn(theirs), finderIn(read)]
  const finders = known.map((lines) => finderIn(lines))
  const changed = theirs.flatMap((line) => {
    const versions = finders.flatMap((find) => find(line) ?? [])
    if (!versions.length) return [`${line.id}`]
    // A new one of the user's is as the server has made it.
    if (!before(line)) return []
    const parts = [line, ...versions].map((version) => linesIn(version, innerLines))
    const news = [...newsOf(line, versions, innerLines), ...newsOfLines(parts[0] ?? [], parts.slice(1))]
    return news.map((place) => placeIn(line, place))
  })
  const isGone = (line: BillLine) => !stored(line) && finders.every((find) => isLive(find(line) ?? line))
  return [...changed, ...read.filter(isGone).map(({ id }) => `${id}`)]
}

/**
 * Where the server's bill says anything that none of the `known` versions does, of which the first is the one that was
 * read: fields of the header, lines, and fields of lines.
 */
export const newsIn = (theirs: Content, known: readonly Content[], innerLines?: string): string[] => [
  ...newsOf(
    theirs.header,
    known.map(({ header }) => header),
  ),
  ...newsOfLines(
    theirs.lines,
    known.map(({ lines }) => lines),
    innerLines,
  ),
]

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

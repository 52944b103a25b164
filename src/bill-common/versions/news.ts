import { isRecord, isSame, valueOf } from '@/core/pure/records'
import { isLive, type BillLine } from '../lines'
import { agree, finderIn, isContent, linesIn, pick, type Content } from './compare'
import { haveSameAmounts, rulesOf, UNIT, type LineFigures } from './figures'
import type { ChangedLine } from './merge'
import type { MergeRules } from './mergeLine'

/** Fields that the server fills at each reading or saving. A change there is nobody's work. */
const SERVERS_OWN = [
  ...['storeAmount', 'storeAmountAssistUnit', 'stockMinAmount', 'stockMaxAmount', 'theoryStockAmount'],
  ...['version', 'modifyDate', 'accountDTO'],
]

/**
 * Whether two values name the same entry. Entries, such as goods, are the same if their ids are; further fields
 * may differ. An entry that was just stored from here, such as a picture, has an id only on the server.
 */
function namesTheSame(known: unknown, theirs: unknown): boolean {
  if (isRecord(known) && isRecord(theirs) && theirs.id) {
    return known.id ? known.id === theirs.id : isSame(known, pick(theirs, Object.keys(known)))
  }
  if (Array.isArray(known) && Array.isArray(theirs)) {
    return known.length === theirs.length && known.every((entry, place) => namesTheSame(entry, theirs[place]))
  }
  return isSame(known, theirs)
}

/** Returns the fields whose value on the server is in none of the `known` versions. */
export const newsOf = (theirs: object, known: readonly object[], except?: string): string[] =>
  Object.keys(theirs).filter(
    (name) =>
      isContent(name) &&
      !SERVERS_OWN.includes(name) &&
      name !== except &&
      !known.some((version) => namesTheSame(valueOf(version, name), valueOf(theirs, name))),
  )

/** Values in the server's bill that the user has neither seen nor typed. */
export interface News {
  header: string[]
  /** Lines with their new fields; a line that others have added has `UNIT`. */
  lines: ChangedLine[]
}

export const placeIn = ({ id }: BillLine, field: string): string => `${id}.${field}`

/** Returns names for the places of the news, to compare them with earlier ones. */
export const placesOf = ({ header, lines }: News): string[] => [
  ...header,
  ...lines.flatMap(({ line, fields }) =>
    fields.length ? fields.map((field) => placeIn(line, field)) : [`${line.id}`],
  ),
]

type LineFacts = Pick<MergeRules<BillLine>, 'innerLines' | 'figures'>

function newsOfLines(
  theirs: readonly BillLine[],
  known: readonly (readonly BillLine[])[],
  { innerLines = '', figures }: LineFacts = {},
): ChangedLine[] {
  const [read = []] = known
  if (!theirs.length && !read.length) return []
  const [stored, before] = [finderIn(theirs), finderIn(read)]
  const finders = known.map((lines) => finderIn(lines))
  const changed = theirs.flatMap((line): ChangedLine[] => {
    const versions = finders.flatMap((find) => find(line) ?? [])
    if (!before(line)) {
      // The server completes lines that the user has added, but keeps their amounts.
      const isKnown = versions.some((version) => haveSameAmounts(version, line, figures))
      return isKnown ? [] : [{ line, fields: [UNIT] }]
    }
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

/** Returns what is in none of the `known` versions of the bill. The first of them is the one that was read. */
export const newsIn = (theirs: Content, known: readonly Content[], facts: LineFacts): News => ({
  header: newsOf(
    theirs.header,
    known.map(({ header }) => header),
  ),
  lines: newsOfLines(
    theirs.lines,
    known.map(({ lines }) => lines),
    facts,
  ),
})

/**
 * Returns the bill that the server must have after `saved` was stored. Numbers that it may have computed, such as moneys
 * and sums, are taken from `theirs`: no amounts, and none that were typed since the bill was `read`.
 */
export function afterSave(
  saved: Content,
  read: Content,
  theirs: Content,
  { figures, dateField = 'businessDate' }: { figures?: LineFigures; dateField?: string },
): Content {
  const { isAmount } = rulesOf(figures)
  const [now, before] = [finderIn(theirs.lines), finderIn(read.lines)]
  const isFigure = (name: string) => typeof valueOf(theirs.header, name) === 'number' && name !== dateField
  return {
    header: { ...saved.header, ...pick(theirs.header, Object.keys(theirs.header).filter(isFigure)) },
    lines: saved.lines.map((line) => {
      const [stored, known] = [now(line), before(line)]
      if (line.changeType !== 'edit' || !stored || !known) return line
      const isNumber = (name: string) => !Number.isNaN(Number(valueOf(stored, name)))
      const isComputed = (name: string) => isNumber(name) && !isAmount(name) && agree(name, line, known)
      const sent = Object.keys(line).filter((name) => !isComputed(name))
      return { ...stored, ...pick(line, sent) }
    }),
  }
}

/**
 * Returns a test for news that the user must see. Places that have changed at each of three looks in a row are
 * left out: the server computes them or takes them from the clock, and would block every decision.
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

import { newLineKey } from '@/core/pure/keys'
import { delEditItem, editItem, type MarkedLine } from '@/core/pure/lineMarks'

export interface LineGoods {
  id?: string
  name?: string
  code?: string
  spec?: string
  pinYin?: string
  barCode?: string
  imageUrls?: readonly string[] | null
  /** 1: the goods can be weighed. */
  weightVisibility?: number
  /** Base units to one unit of weight. */
  countValue?: number | null
  /** The goods have a production date. */
  expFlag?: boolean
  /** The goods are counted in a second unit too. */
  assistUnitFlag?: boolean
  /** The same, as the on-premises server calls it. */
  hasAssistUnit?: boolean
  assistUnit?: string
  assistUnitRatio?: number
}

export interface LineUnit {
  id?: string
  name?: string
  /** The unit's factor to the goods' base unit. */
  value?: number
}

/** What the lines of all bills have in common; a family's own line extends it. */
export interface BillLine extends MarkedLine {
  /** The server's; a line that is not saved yet has none. */
  id?: string
  /**
   * The client's own key, given on arrival. Lines are found by it alone: a removed line and the one
   * that was added in its place share goods, unit and batch.
   */
  uuid: string
  goodsDTO?: LineGoods | null
  unitDTO?: LineUnit | null
  /** The goods cost nothing. */
  giftFlag?: boolean
}

/** Each reading gives the lines new keys, so that nothing on the screen can mix two readings up. */
export function giveKeys<Line extends BillLine>(lines: Line[]): Line[] {
  for (const line of lines) line.uuid = newLineKey()
  return lines
}

/** What a line says of its goods, and what only a list of goods does: their picture, their size. */
export function completeGoods({ goodsDTO }: BillLine, listed: BillLine): BillLine['goodsDTO'] {
  const known = Object.entries(goodsDTO ?? {}).filter(([, value]) => value != null)
  return { ...listed.goodsDTO, ...Object.fromEntries(known) }
}

export const isLive = (line: MarkedLine): boolean => line.changeType !== 'del'

export const liveLines = <Line extends MarkedLine>(lines: readonly Line[]): Line[] => lines.filter(isLive)

/** A new line keeps its "add", and a removed one stays removed. */
export function markEdited(line: MarkedLine): void {
  if (line.id && isLive(line)) editItem(line)
}

/** Goods, unit, warehouse and batch. */
export const usualKey = (
  { goodsDTO, unitDTO, batchCode }: BillLine & { batchCode?: string | null },
  house?: House | null,
): string => JSON.stringify([goodsDTO?.id, unitDTO?.id, house?.id, batchCode || null])

const placeOf = (lines: readonly BillLine[], { uuid }: BillLine) =>
  lines.findIndex((known) => known.uuid === uuid)

/** A saved line stays, marked for the next save; an unsaved one goes. */
export function removeLine<Line extends BillLine>(lines: Line[], line: Line): void {
  const index = placeOf(lines, line)
  const held = lines[index]
  if (held) delEditItem(lines, held, index)
}

/** How a family removes a line. `isSwiped`: it was swiped away, not ticked. */
export type RemoveLine<Line> = (lines: Line[], line: Line, isSwiped: boolean) => void

/** Takes the amount from a line that is swiped away; ticked ones keep theirs. */
export const removeEmptied =
  <Line extends BillLine>(amount: keyof Line & string): RemoveLine<Line> =>
  (lines, line, isSwiped) => {
    if (isSwiped) Object.assign(line, { [amount]: 0 })
    removeLine(lines, line)
  }

export function removeLines<Line extends BillLine>(lines: Line[], isChosen: (line: Line) => boolean): void {
  for (const line of liveLines(lines).filter(isChosen)) removeLine(lines, line)
}

/** Empties the bill: what is left are the saved lines, for the next save to delete. */
export function clearLines<Line extends BillLine>(lines: readonly Line[]): Line[] {
  const rest = [...lines]
  removeLines(rest, () => true)
  return rest
}

export interface LineChanges<Line> {
  detailAdd: Line[] | null
  detailMdf: Line[] | null
  detailDel: Line[] | null
}

/** Lines as they are sent. `keyName` is what the server calls their own key. */
export const sentLines = <Line extends BillLine>(lines: readonly Line[], keyName = 'uuid'): Line[] =>
  lines.map(({ uuid, ...line }) => ({ ...line, [keyName]: uuid }) as object as Line)

/** What a save sends: untouched lines don't travel, and an empty list travels as null. */
export function changesOf<Line extends BillLine>(
  lines: readonly Line[],
  keyName = 'uuid',
): LineChanges<Line> {
  const marked = (mark: Line['changeType']) => {
    const found = lines.filter(({ changeType }) => changeType === mark)
    return found.length ? sentLines(found, keyName) : null
  }
  return { detailAdd: marked('add'), detailMdf: marked('edit'), detailDel: marked('del') }
}

type BatchLine = BillLine & { batchCode?: string | null }

/** A batch without a name is one, too; lines that know of none are never the same. */
const isSameDelivery = (one: BatchLine, other: BatchLine): boolean =>
  one.batchCode != null &&
  one.batchCode === other.batchCode &&
  one.goodsDTO?.id === other.goodsDTO?.id &&
  one.unitDTO?.id === other.unitDTO?.id

/**
 * Puts picked lines in front of those that a warehouse had. A picked line takes the place of the one that it was made
 * of, and of the one that stands for the same delivery; the latter is still deleted if it was saved.
 */
export function joinPicked<Line extends BatchLine>(held: readonly Line[], picked: readonly Line[]): Line[] {
  const rest = held.filter((line) => placeOf(picked, line) < 0)
  removeLines(rest, (line) => liveLines(picked).some((pick) => isSameDelivery(line, pick)))
  return [...picked, ...rest]
}

/** What lines are grouped by: a warehouse, or a pair of them under an id of its own. */
export interface House {
  id?: string
  name?: string
  /** Groups of one panel fold together; without it each folds by itself. */
  panel?: string
}

/** Two warehouses that lines belong to. Its name is that of both, as the title of a group shows it. */
export interface HousePair extends House {
  out: House
  into: House
}

/** `intoLabel` stands before the name of the second one; the first has the label of the groups. */
export const pairOf = (
  out: House | null | undefined,
  into: House | null | undefined,
  intoLabel = '入库仓库：',
): HousePair => ({
  id: `${out?.id}-${into?.id}`,
  name: `${out?.name ?? ''} ${intoLabel}${into?.name ?? ''}`,
  out: out ?? {},
  into: into ?? {},
})

/**
 * Lines that go from one warehouse to another: by the receiving one, then by the sending one, each in the order in
 * which it is first met. Lines of single warehouses stay in their order.
 */
export function byPairs<Line extends BillLine>(
  lines: readonly Line[],
  houseOf: (line: Line) => House | null | undefined,
): Line[] {
  const placed = lines.map((line) => {
    const pair: Partial<HousePair> = houseOf(line) ?? {}
    return { line, out: pair.out?.id, into: pair.into?.id }
  })
  const outIds = placed.map(({ out }) => out)
  const intoIds = placed.map(({ into }) => into)
  return placed
    .sort(
      (one, other) =>
        intoIds.indexOf(one.into) - intoIds.indexOf(other.into) ||
        outIds.indexOf(one.out) - outIds.indexOf(other.out),
    )
    .map(({ line }) => line)
}

export interface LineGroup<Line, Key extends House = House> {
  id: string
  house: Key
  lines: Line[]
}

/** Gives a warehouse other lines; its group keeps its place, and a new one comes last. */
export function replaceHouse<Line extends BillLine>(
  lines: readonly Line[],
  houseOf: (line: Line) => House | null | undefined,
  house: House,
  ofHouse: readonly Line[],
): Line[] {
  const groups = groupLines(lines, houseOf)
  const isKnown = groups.some(({ id }) => id === house.id)
  return [
    ...groups.flatMap((group) => (group.id === house.id ? ofHouse : group.lines)),
    ...(isKnown ? [] : ofHouse),
  ]
}

/**
 * Groups are only a view: the bill itself is one list. A group stands where its first line stands, and
 * a bill whose lines have no warehouse is one group.
 */
export function groupLines<Line extends BillLine, Key extends House = House>(
  lines: readonly Line[],
  houseOf: (line: Line) => Key | null | undefined,
): LineGroup<Line, Key | House>[] {
  const groups = new Map<string, LineGroup<Line, Key | House>>()
  for (const line of lines) {
    const house: Key | House = houseOf(line) ?? {}
    const id = house.id ?? ''
    const known = groups.get(id)
    if (known) known.lines.push(line)
    else groups.set(id, { id, house, lines: [line] })
  }
  return [...groups.values()]
}

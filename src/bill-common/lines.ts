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
  /** `assistUnitFlag`, as the on-premises server calls it. */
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

/** The common fields of all lines; a family's own `Line` extends them. */
export interface BillLine extends MarkedLine {
  /** The server's id; undefined until the line is saved. */
  id?: string
  /**
   * The client's own key. Lines are found by it, not by their goods: a removed line and the one that replaces
   * it may have the same goods, unit and batch.
   */
  uuid: string
  goodsDTO?: LineGoods | null
  unitDTO?: LineUnit | null
  /** The goods are free. */
  giftFlag?: boolean
}

/** Gives lines new keys after each reading, so that two readings can't be mixed up. */
export function giveKeys<Line extends BillLine>(lines: Line[]): Line[] {
  for (const line of lines) line.uuid = newLineKey()
  return lines
}

/** Returns the goods of a line, with fields that only a list of goods has, such as pictures. */
export function completeGoods({ goodsDTO }: BillLine, listed: BillLine): BillLine['goodsDTO'] {
  const known = Object.entries(goodsDTO ?? {}).filter(([, value]) => value != null)
  return { ...listed.goodsDTO, ...Object.fromEntries(known) }
}

export const isLive = (line: MarkedLine): boolean => line.changeType !== 'del'

export const liveLines = <Line extends MarkedLine>(lines: readonly Line[]): Line[] => lines.filter(isLive)

/** Marks a saved line as edited. New lines keep "add", and removed ones "del". */
export function markEdited(line: MarkedLine): void {
  if (line.id && isLive(line)) editItem(line)
}

/** Identifies goods by goods, unit, warehouse and batch. */
export const usualKey = (
  { goodsDTO, unitDTO, batchCode }: BillLine & { batchCode?: string | null },
  house?: House | null,
): string => JSON.stringify([goodsDTO?.id, unitDTO?.id, house?.id, batchCode || null])

const placeOf = (lines: readonly BillLine[], { uuid }: BillLine) =>
  lines.findIndex((known) => known.uuid === uuid)

/**
 * Removes a line. A saved one stays in the list, marked "del" for the next save. A new one leaves the list, and is
 * marked, too: otherwise it would look like a line that a search has hidden.
 */
export function removeLine<Line extends BillLine>(lines: Line[], line: Line): void {
  const index = placeOf(lines, line)
  const held = lines[index]
  if (!held) return
  delEditItem(lines, held, index)
  held.changeType = 'del'
}

/** Removes a line. `isSwiped`: by swiping, not with ticked lines. */
export type RemoveLine<Line> = (lines: Line[], line: Line, isSwiped: boolean) => void

/** Sets the amount of a line to 0 if it is swiped away; ticked lines keep theirs. */
export const removeEmptied =
  <Line extends BillLine>(amount: keyof Line & string): RemoveLine<Line> =>
  (lines, line, isSwiped) => {
    if (isSwiped) Object.assign(line, { [amount]: 0 })
    removeLine(lines, line)
  }

export function removeLines<Line extends BillLine>(lines: Line[], isChosen: (line: Line) => boolean): void {
  for (const line of liveLines(lines).filter(isChosen)) removeLine(lines, line)
}

/** Removes all lines. Saved ones stay in the list, marked "del". */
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

/** Returns lines as the server wants them. `keyName` is its name for `uuid`. */
export const sentLines = <Line extends BillLine>(lines: readonly Line[], keyName = 'uuid'): Line[] =>
  lines.map(({ uuid, ...line }) => ({ ...line, [keyName]: uuid }) as object as Line)

/** Returns the changed lines for a save. The server wants null in place of empty lists. */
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

/** Whether two lines belong to one delivery. "" is a batch too, but null is none. */
const isSameDelivery = (one: BatchLine, other: BatchLine): boolean =>
  one.batchCode != null &&
  one.batchCode === other.batchCode &&
  one.goodsDTO?.id === other.goodsDTO?.id &&
  one.unitDTO?.id === other.unitDTO?.id

/**
 * Puts picked lines before the other lines of a warehouse. A picked line replaces the line that it was made of,
 * and lines of the same delivery. Replaced lines that were saved are marked "del".
 */
export function joinPicked<Line extends BatchLine>(held: readonly Line[], picked: readonly Line[]): Line[] {
  const rest = held.filter((line) => placeOf(picked, line) < 0)
  removeLines(rest, (line) => liveLines(picked).some((pick) => isSameDelivery(line, pick)))
  return [...picked, ...rest]
}

/** A warehouse by which lines are grouped, or a pair of them with an id of its own. */
export interface House {
  id?: string
  name?: string
  /** Groups with the same panel fold together; others fold alone. */
  panel?: string
}

/** The two warehouses of a line. `name` has both names, for the title of the group. */
export interface HousePair extends House {
  out: House
  into: House
}

/** `intoLabel` is the label before the second name; the first one has the label of the groups. */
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
 * Sorts lines by receiving warehouse, then by sending one, each in the order of its first line. Lines with a
 * single warehouse keep their order.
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

/** Replaces the lines of a warehouse. Its group keeps its place; a new one comes last. */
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

/** Groups lines by warehouse, in the order of their first lines. Lines without a warehouse are one group. */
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

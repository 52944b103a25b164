import { reactive, type Component, type Ref } from 'vue'
import { deepCopy } from '@/core/pure/records'
import { $qyApi } from '@/server'
import type { CellDefinition } from './cell'
import { markEdited, type BillLine, type House, type LineUnit } from '../lines'
import { chooseOne } from '../popups/choices'
import type { Lookup } from '../popups/lookUp'
import { keepPhotos } from '../photos/linePhotos'
import { openPopup, whileOnTop } from '../popups/popups'
import WeighPage from '../popups/WeighPage.vue'
import type { Row } from '../rows/rows'
import HouseEditor from './HouseEditor.vue'
import LineEditor from './LineEditor.vue'
import LineSearch from './LineSearch.vue'
import { withoutTicks } from './useTicks'

/** Where the user holds the handheld's scanner, and what a scan can do to the search. */
export interface ScanPlace<Line> {
  house: House
  /** All lines that are searched, to be changed in place. */
  lines: Line[]
  /** Lists some lines alone, or with null none; without them all lines are listed again. */
  showOnly(only?: Line | readonly Line[] | null): void
  /** Types into the search field. */
  search(text: string): void
}

export interface LineSearchOptions<Line> {
  /** "搜索品项" without it. */
  title?: string
  cell: CellDefinition<Line>
  /** Lines that go with one that is removed. */
  partsOf?: (line: Line, lines: readonly Line[]) => readonly Line[]
  houseOf?: (line: Line) => House | null | undefined
  houseLabel?: string
  /** The goods fields that are searched, "code,name,pinYin" without it. */
  fields?: string
  /** Upper and lower case count. */
  matchesCase?: boolean
  /** Draws the lines a few at a time. */
  inRanges?: boolean
  /** Swiping a line offers to delete it. */
  canDelete?: boolean
  /** Takes the amount from a line that is swiped away; ticked ones keep theirs. */
  empty?(line: Line): unknown
  /** On unless switched off. */
  canDeleteTicked?: boolean
  /** Lines have no box to tick, and nothing can be done with several at once. */
  withoutBoxes?: boolean
  /** Taking all ticks back reaches the lines that the search hides, too. */
  unticksHidden?: boolean
  /** Further buttons for the ticked lines. */
  tickActions?: readonly { text: string; run(ticked: Line[]): unknown }[]
  disabled?: boolean
  /** Lines are only shown, although they may be edited: what changes them are codes. */
  isFixed?: boolean
  /** Going back asks whether the user means it. */
  asksOnBack?: boolean
  /** Completes the lines that are saved. When it fails, the search stays open. */
  complete?(lines: Line[]): Promise<Line[]>
  /** What the user types, for a cell that has to know it. */
  keyword?: Ref<string>
  /**
   * Takes in what the handheld's scanner reads for a warehouse. When it has succeeded, the next code is awaited,
   * unless it gives `false`.
   */
  scan?(code: string, place: ScanPlace<Line>): Promise<unknown>
  /** Codes are taken as long as the search is shown, for no warehouse in particular and without a prompt. */
  listens?: boolean
  /** Codes are taken until the user ends it, and worked off one after another. `scan` must be able to fail. */
  scansOn?: boolean
  /** A scan leaves the typed text in the search field, although it lists other lines. */
  keepsText?: boolean
  /** Codes are taken for this warehouse: the lines are in no groups. */
  scanHouse?: House
  /** A tap takes a single code; otherwise the next one is awaited. */
  scansOnce?: boolean
  /** Stands before the warehouse's name in the prompt; `houseLabel` without it. */
  scanLabel?: string
  /** Codes can be looked up also where the lines can only be read. */
  scansReadOnly?: boolean
  /** Reads a code in another way than by the handheld's scanner, and without its prompt. */
  readCode?(): Promise<string>
  /** What the prompt says of the warehouse, where that isn't the label and its name. */
  scanPlace?(house: House): string
  /** Types into the cells, and stands in the place of the buttons while it is open. */
  keypad?: LineKeypad
}

export interface LineKeypad {
  /** Gets the lines that are shown, as its property `lines`. */
  page: Component
  isOpen(): boolean
}

/** The second warehouse of a pair: that into which the goods go. */
export interface SecondHouse {
  /** "添加收货仓库" */
  addText: string
  lookup: Lookup<House>
  /** Said while the first one is not chosen: "请先选择发货仓库!" */
  missing: string
  /** The first warehouse that is chosen already, and whether it must stay. */
  first?: House | null
  isFirstFixed?: boolean
  /** No first one can be chosen: goods are only added to the pairs that are there. */
  isFirstClosed?: boolean
  /** Puts the two together: `pairOf`. */
  join(first: House, second: House): House
}

export interface HouseEditorOptions<Line> {
  title: string
  /** "添加入库仓库" */
  addText: string
  houseOf: (line: Line) => House | null | undefined
  houseLabel?: string
  cell: CellDefinition<Line>
  /** A warehouse can be removed with its lines, unless one of them has to stay. */
  canDelete?: boolean
  /** The warehouses that lines can be added to. */
  lookup: Lookup<House>
  /** Lines are grouped by two warehouses, and both are chosen here. */
  second?: SecondHouse
  /** The lookup leaves out the warehouses that have lines already. */
  offersNewOnly?: boolean
  /** Runs before the page closes with the choice, to ask for more. When it is declined, the page stays. */
  beforeChoice?(house: House): unknown
  /** Takes over what the user has left of the lines when he looks for a warehouse, or goes back. */
  handOn?(lines: Line[]): void
  /** Adds lines to the chosen warehouse on the page itself; without it the page closes with the choice. */
  fill?(house: House, lines: Line[]): Promise<Line[]>
  /** Further buttons; each gives the lines that the page goes on with. */
  actions?: readonly { text: string; run(lines: Line[]): Promise<Line[]> }[]
}

/** Without a lookup, goods only change in the warehouses that have lines. */
export type EditedHouses<Line> = Omit<HouseEditorOptions<Line>, 'addText' | 'lookup'> &
  Partial<Pick<HouseEditorOptions<Line>, 'addText' | 'lookup'>>

export interface HouseEdit<Line> {
  /** The lines are to be picked for this warehouse; without one the user has saved. */
  house?: House
  /** What the user has left of the lines. */
  lines: Line[]
}

// Vue cannot describe a page for any kind of line; the casts end here, and callers see their own type.

/** Lets the user work on a copy of the lines, and gives all of them back when it is saved. */
export function searchLines<Line extends BillLine>(
  lines: readonly Line[],
  options: Omit<LineSearchOptions<Line>, 'cell'> & {
    /** A cell whose amounts change other lines too gets those of the search. */
    cell: CellDefinition<Line> | ((lines: Line[]) => CellDefinition<Line>)
  },
): Promise<Line[]> {
  const copy = reactive(withoutTicks(deepCopy([...lines]))) as Line[]
  const cell = typeof options.cell === 'function' ? options.cell(copy) : options.cell
  const props = { ...options, cell, lines: copy }
  const search = openPopup(
    LineSearch,
    props as object as LineSearchOptions<BillLine> & { lines: BillLine[] },
  ) as Promise<BillLine[]> as Promise<Line[]>
  return search.catch((declined: unknown) => {
    keepPhotos(lines, copy)
    throw declined
  })
}

/**
 * Lets the user remove warehouses from a copy of the lines, or choose one to pick lines for. Whether a
 * choice takes the removals along is the family's rule.
 */
export function editHouses<Line extends BillLine>(
  lines: readonly Line[],
  options: EditedHouses<Line>,
): Promise<HouseEdit<Line>> {
  return openPopup(HouseEditor, {
    lines: deepCopy([...lines]),
    options: options as object as EditedHouses<BillLine>,
  }) as Promise<HouseEdit<BillLine>> as Promise<HouseEdit<Line>>
}

function openEditor(
  line: BillLine,
  rows: readonly object[],
  more: {
    disabled?: boolean
    inPlace?: boolean
    isBare?: boolean
    save?: () => unknown
    check?: () => unknown
  },
) {
  return openPopup(LineEditor, {
    title: line.goodsDTO?.name,
    line,
    rows: rows as readonly Row<object>[],
    ...more,
  })
}

/** Edits a line in place, as the cloud bills do: going back keeps what was typed. A look is no edit. */
export async function editLine<Line extends BillLine>(
  line: Line,
  rows: readonly Row<Line>[],
  disabled = false,
): Promise<void> {
  await openEditor(line, rows, { disabled, inPlace: true })
  if (!disabled) markEdited(line)
}

export interface LineEditOptions<Line> {
  disabled?: boolean
  /** A line that can only be read has no button below, not even one that closes it. */
  isBare?: boolean
  save?(copy: Line): unknown
  /** Runs before the user leaves the editor, and may keep it open. */
  check?(copy: Line): unknown
}

/**
 * Edits a copy of a line, as the `j4` bills do: the line takes it over on "保存", and going back drops it.
 * What `save` does with the copy comes first, and the editor stays open when it fails.
 */
export async function editLineCopy<Line extends BillLine>(
  line: Line,
  rows: readonly Row<Line>[],
  { disabled, isBare, save, check }: LineEditOptions<Line> = {},
): Promise<void> {
  const copy = deepCopy(line)
  const next = await openEditor(copy, rows, {
    disabled,
    isBare,
    save: () => save?.(copy),
    check: () => check?.(copy),
  })
  Object.assign(line, copy)
  markEdited(line)
  await next?.(line)
}

export const weighLine = (line: BillLine): Promise<number> => openPopup(WeighPage, { line })

/** The units of a line's goods, from either kind of server. */
export const findItemUnits = (line: BillLine): PromiseLike<LineUnit[]> =>
  $qyApi<{ units?: LineUnit[] }>('common.getItemUnit', line.goodsDTO?.id ?? '').then(
    ({ units }) => units ?? [],
  )

/** Offers the units of a line's goods. Choosing the present one changes nothing. */
export async function chooseUnit<Line extends BillLine>(
  line: Line,
  find: (line: Line) => PromiseLike<LineUnit[]> = findItemUnits,
): Promise<LineUnit> {
  return chooseOne(await whileOnTop(find(line)), line.unitDTO?.id)
}

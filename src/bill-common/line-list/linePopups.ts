import { readNumber } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import { callApi } from '@/server'
import type { CellDefinition } from './cell'
import { markEdited, type BillLine, type House, type LineUnit } from '../lines'
import { chooseOne } from '../popups/choices'
import type { Lookup } from '../popups/lookUp'
import { openPopup, whileOnTop, type PopupOptions } from '../popups/popups'
import WeighPage from '../popups/WeighPage.vue'
import { refuse } from '../refuse'
import type { Row } from '../rows/rows'
import { openDraft } from './openDraft'
import HouseEditor from './HouseEditor.vue'
import LineEditor from './LineEditor.vue'
import type { LineIcon } from './LineList.vue'
import LineSearch from './LineSearch.vue'
import { areEdited, startSearch, type LineSearchOptions, type Search } from './search'

/** The second warehouse of a pair: that into which the goods go. */
export interface SecondHouse {
  /** "添加收货仓库" */
  addText: string
  lookup: Lookup<House>
  /** Said while the first one is not chosen: "请先选择发货仓库!" */
  missing: string
  /** The first warehouse that is chosen already. */
  first?: House | null
  /** How the button names it; by its name alone without it. */
  firstText?(first: House): string
  /** once: the first one stays once it is chosen. never: goods are only added to the pairs that are there. */
  firstChoice?: 'once' | 'never'
  /** Puts the two together: `pairOf`. */
  join(first: House, second: House): House
}

export interface HouseEditorOptions<Line> extends Pick<PopupOptions<HouseEdit<Line>>, 'take'> {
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

/** Lets the user work on a draft of the lines, and gives all of them back when it is saved. */
export function searchLines<Line extends BillLine>(
  lines: readonly Line[],
  { cell, asks, take, ...options }: LineSearchOptions<Line>,
): Promise<Line[]> {
  let search: Search<Line>
  return openDraft(
    LineSearch,
    lines,
    (draft: Line[]) => {
      search = startSearch(draft)
      return { ...options, search, cell: typeof cell === 'function' ? cell(search) : cell }
    },
    // What a code brings may be another list.
    { asks: asks ?? (() => areEdited(lines, search.lines)), take },
  )
}

/** Opens the line search of a bill, and takes the lines that it gives back. */
export const searchIcon = <Line extends BillLine, Bill extends { lines: Line[] }>(
  bill: Bill,
  search: (bill: Bill) => Promise<Line[]>,
): LineIcon => ({
  icon: 'search',
  label: '搜索品项',
  tap: async () => (bill.lines = await search(bill)),
})

/**
 * Lets the user remove warehouses from a draft of the lines, or choose one to pick lines for. Whether a
 * choice takes the removals along is the family's rule.
 */
export async function editHouses<Line extends BillLine>(
  lines: readonly Line[],
  { take, ...options }: EditedHouses<Line>,
): Promise<HouseEdit<Line>> {
  let left: Line[] = []
  const propsFor = (draft: Line[]) => {
    left = draft
    return { options }
  }
  // What is handed on isn't lost.
  const asks = options.handOn && (() => false)
  try {
    return await openDraft<Line, HouseEdit<Line>>(HouseEditor, lines, propsFor, { asks, take })
  } catch (declined) {
    options.handOn?.(left)
    throw declined
  }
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

/** Gives the weight of a line's goods. Without both factors it would make no amount, or a wrong one. */
export async function weighLine(line: BillLine, unitValue: unknown = line.unitDTO?.value): Promise<number> {
  const { name = '', countValue } = line.goodsDTO ?? {}
  if (!readNumber(countValue)) refuse(`品项${name}未设置重量换算率，不能称重!`)
  if (!readNumber(unitValue)) refuse(`品项${name}的单位未设置换算率，不能称重!`)
  return openPopup(WeighPage, { line })
}

/** The units of a line's goods, from either kind of server. `data` narrows them down. */
export const findItemUnits = (line: BillLine, data?: object): Promise<LineUnit[]> =>
  callApi<{ units?: LineUnit[] }>('common.getItemUnit', line.goodsDTO?.id ?? '', { data }).then(
    ({ units }) => units ?? [],
  )

/** Offers the units of a line's goods. Choosing the present one changes nothing. */
export async function chooseUnit<Line extends BillLine>(
  line: Line,
  find: (line: Line) => Promise<LineUnit[]> = findItemUnits,
): Promise<LineUnit> {
  return chooseOne(await whileOnTop(find(line)), line.unitDTO?.id)
}

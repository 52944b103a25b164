import { readNumber } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import { callApi } from '@/server'
import type { CellDefinition } from './cell'
import { markEdited, type BillLine, type House, type LineUnit } from '../lines'
import { chooseOne } from '@/ui/popups/choices'
import type { Lookup } from '@/ui/popups/lookUp'
import { openPopup, openPopups, whileOnTop, type PopupOptions } from '@/ui/popups/popups'
import WeighPage from './WeighPage.vue'
import { refuse } from '../refuse'
import type { AnyBill } from '../useBillEditor'
import type { Row } from '@/ui/rows/rows'
import { openDraft } from './openDraft'
import HouseEditor from './HouseEditor.vue'
import LineEditor from './LineEditor.vue'
import type { LineIcon } from './LineList.vue'
import LineSearch from './LineSearch.vue'
import { areEdited, startSearch, type LineSearchOptions, type Search } from './search'

/** The second warehouse of a pair, which gets the goods. */
export interface SecondHouse {
  /** Text of the button, such as "添加收货仓库". */
  addText: string
  lookup: Lookup<House>
  /** The message while the first warehouse isn't chosen, such as "请先选择发货仓库!". */
  missing: string
  /** The first warehouse, if it is chosen already. */
  first?: House | null
  /** The button's text for the chosen first warehouse; by default its name. */
  firstText?(first: House): string
  /** once: the first warehouse can be chosen only once. never: goods are only added to existing pairs. */
  firstChoice?: 'once' | 'never'
  /** Makes one warehouse of the two, with `pairOf`. */
  join(first: House, second: House): House
}

export interface HouseEditorOptions<Line> extends Pick<PopupOptions<HouseEdit<Line>>, 'take'> {
  title: string
  /** Text of the button, such as "添加入库仓库". */
  addText: string
  houseOf: (line: Line) => House | null | undefined
  houseLabel?: string
  cell: CellDefinition<Line>
  /** Warehouses can be removed with their lines, unless one of these is locked. */
  canDelete?: boolean
  /** The warehouses that lines can be added to. */
  lookup: Lookup<House>
  /** Set if lines are grouped by two warehouses, which are both chosen here. */
  second?: SecondHouse
  /** Leaves warehouses that already have lines out of the lookup. */
  offersNewOnly?: boolean
  /** Takes over the remaining lines when the user goes back. Without it, he is asked before he loses removals. */
  handOn?(lines: Line[]): void
  /** Adds lines to the chosen warehouse while the page stays open. Without it, the page closes with the choice. */
  fill?(house: House, lines: Line[]): Promise<Line[]>
  /** Further buttons. Each returns the lines with which the page continues. */
  actions?: readonly { text: string; run(lines: Line[]): Promise<Line[]> }[]
}

/** Without a lookup, only the goods of warehouses that have lines can be changed. */
export type EditedHouses<Line> = Omit<HouseEditorOptions<Line>, 'addText' | 'lookup'> &
  Partial<Pick<HouseEditorOptions<Line>, 'addText' | 'lookup'>>

export interface HouseEdit<Line> {
  /** The warehouse to pick goods for; undefined if the user has saved. */
  house?: House
  /** The lines that the user has left. */
  lines: Line[]
}

/** Whether line search and counts are read-only. Even on a new bill, they need the right to save. */
export const isSearchClosed = (bill: Pick<AnyBill, 'isEditable' | 'family'>): boolean =>
  !bill.isEditable('editor') || !bill.family.can('save')

/** Opens the line search with a draft of the lines, and returns all of them when the user saves. */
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
    // A code may replace the search's array of lines.
    { asks: asks ?? (() => areEdited(lines, search.lines)), take },
  )
}

/** Returns the icon that opens the line search of a bill, and takes over its lines. */
export const searchIcon = <Line extends BillLine, Bill extends { lines: Line[] }>(
  bill: Bill,
  search: (bill: Bill) => Promise<Line[]>,
): LineIcon => ({
  icon: 'search',
  label: '搜索品项',
  tap: async () => (bill.lines = await search(bill)),
})

/** Lets the user remove warehouses from a draft of the lines, or choose one to pick goods for. */
export async function editHouses<Line extends BillLine>(
  lines: readonly Line[],
  { take, ...options }: EditedHouses<Line>,
): Promise<HouseEdit<Line>> {
  let left: Line[] = []
  const propsFor = (draft: Line[]) => {
    left = draft
    return { options }
  }
  // The user loses nothing by going back if the lines are handed on.
  const asks = options.handOn && (() => false)
  try {
    return await openDraft<Line, HouseEdit<Line>>(HouseEditor, lines, propsFor, { asks, take })
  } catch (declined) {
    options.handOn?.(left)
    throw declined
  }
}

/**
 * Whether the line belongs to a read-only page, such as a line search that takes no edits. A cell doesn't know on which page
 * it is when it opens its editor, so the open pages tell by their property `disabled`.
 */
const isReadOnlyBelow = () =>
  openPopups.some(({ shown, props }) => shown && (props as { disabled?: boolean }).disabled)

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

/**
 * Edits a line in place, as cloud bills do: going back keeps the edits. A read-only line isn't marked as edited. `save`
 * runs if the user leaves by "保存".
 */
export async function editLine<Line extends BillLine>(
  line: Line,
  rows: readonly Row<Line>[],
  isClosed = false,
  save?: () => unknown,
): Promise<void> {
  const disabled = isClosed || isReadOnlyBelow()
  await openEditor(line, rows, { disabled, inPlace: true, save })
  if (!disabled) markEdited(line)
}

export interface LineEditOptions<Line> {
  disabled?: boolean
  /** Shows no button below a read-only line, not even the one that closes the editor. */
  isBare?: boolean
  save?(copy: Line): unknown
  /** Runs before the user leaves the editor, and keeps it open by failing. */
  check?(copy: Line): unknown
}

/**
 * Edits a copy of a line, as `j4` bills do: "保存" transfers the edits to the line, and going back drops them.
 * `save` runs first, and keeps the editor open by failing.
 */
export async function editLineCopy<Line extends BillLine>(
  line: Line,
  rows: readonly Row<Line>[],
  { disabled, isBare, save, check }: LineEditOptions<Line> = {},
): Promise<void> {
  const copy = deepCopy(line)
  const next = await openEditor(copy, rows, {
    disabled: disabled || isReadOnlyBelow(),
    isBare,
    save: () => save?.(copy),
    check: () => check?.(copy),
  })
  Object.assign(line, copy)
  markEdited(line)
  await next?.(line)
}

/** Returns the weight of a line's goods. Without both factors, the weight can't be converted to the right amount. */
export async function weighLine(line: BillLine, unitValue: unknown = line.unitDTO?.value): Promise<number> {
  const { name = '', countValue } = line.goodsDTO ?? {}
  if (!readNumber(countValue)) refuse(`品项${name}未设置重量换算率，不能称重!`)
  if (!readNumber(unitValue)) refuse(`品项${name}的单位未设置换算率，不能称重!`)
  return openPopup(WeighPage, { line })
}

/** Finds the units of a line's goods, on both kinds of servers. `data` narrows them down. */
export const findItemUnits = (line: BillLine, data?: object): Promise<LineUnit[]> =>
  callApi<{ units?: LineUnit[] }>('common.getItemUnit', line.goodsDTO?.id ?? '', { data }).then(
    ({ units }) => units ?? [],
  )

/** Lets the user choose a unit of the line's goods. Choosing the present one changes nothing. */
export async function chooseUnit<Line extends BillLine>(
  line: Line,
  find: (line: Line) => Promise<LineUnit[]> = findItemUnits,
): Promise<LineUnit> {
  return chooseOne(await whileOnTop(find(line)), line.unitDTO?.id)
}

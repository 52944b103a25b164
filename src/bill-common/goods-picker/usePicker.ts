import { ref, type Ref } from 'vue'
import { readNumber } from '@/core/pure/numbers'
import { deepCopy, isSame } from '@/core/pure/records'
import { $qyToast } from '@/ui/messages'
import { isLive, type BillLine, type LineUnit } from '../lines'
import { refuseLockedAmount } from '../line-list/lineLocks'
import { chooseUnit } from '../line-list/linePopups'
import type { Row } from '@/ui/rows/rows'
import type { Ticks } from '../ticked-picker/ticks'
import type { PickerRecord } from './pickerRecord'
import { createSelection, type SelectionRules } from './selection'
import { useClassedList, type ClassedList, type ClassQuery, type GoodsClass } from './useClassedList'

export interface PickerDefinition<Line extends BillLine> extends SelectionRules<Line> {
  /** "选择品项" by default. */
  title?: string
  /** The text for all classes; "全部品项" by default. */
  classTitle?: string
  findClasses: () => Promise<GoodsClass[]>
  /** Returns rows in the form of lines. */
  findRows: (query: ClassQuery) => Promise<Line[]>
  /** The server sends all rows in one answer. */
  unpaged?: boolean
  /** Big classes can be chosen as filters, too; otherwise they only contain the small ones. */
  bigClasses?: boolean
  /** Runs after each key that is typed into the second amount, like `changeAmount`. */
  changeAssist?: (row: Line) => unknown
  /** Converts a row to another unit, where units can be changed. */
  changeUnit?: (row: Line, unit: LineUnit) => unknown
  /** Finds the units of a row's goods, where the usual request doesn't fit. */
  findUnits?: (row: Line) => Promise<LineUnit[]>
  /** Units are read-only. */
  fixedUnits?: boolean
  /** A tap on a picture enlarges it. */
  previews?: boolean
  /** Hides the goods' sizes, which the user may not see. */
  hidesSpec?: boolean
  /** Returns texts below the name of a row's goods, such as their price. */
  notes?: (row: Line) => readonly string[]
  /** The unit can be tapped in every row, not only above the keypad. */
  unitsInRows?: boolean
  /**
   * Looks up a code of the handheld's scanner, and returns the line to list alone. Of several lines, the first
   * one is picked. A line without an amount is only shown, with the amount that is picked so far. `scan` may
   * change the picked lines, and rejects to refuse a code.
   */
  scan?: (code: string, picked: Line[], classId: string | number) => Promise<Line | Line[] | undefined>
  /** Runs before the user leaves a row, with `toSearch` for the search field. When it fails, the row stays active. */
  leave?: (row: Line, toSearch: boolean) => unknown
  /** Completes a line that is handed back. */
  handBack?: (line: Line) => Line
  /** Rows have a checkbox, and ticked rows are picked. `pickTicked` provides it. */
  ticks?: Ticks<Line>
  /** Lets the user choose another BOM of the row's product. */
  changeBom?: (row: Line) => unknown
  /** Checks what is picked before it is confirmed. When it fails, nothing has changed. */
  check?: () => unknown
  /** Uses what is picked before the page closes. When it fails, the page stays open. */
  take?: () => unknown
  /** Returns the buttons below the rows. */
  buttons?: (list: ClassedList<Line>) => readonly { text: string; run: () => unknown }[]
  /** Rows below the search field, such as a switch, which edit a record of the caller. */
  settings?: { record: object; rows: readonly Row<object>[] }
}

/** The state of a goods picker: rows of goods, and the active one that the keypad types into. */
export function usePicker<Line extends BillLine>(given: readonly Line[], definition: PickerDefinition<Line>) {
  const { amount, findClasses, findRows, unpaged, leave, locks, handBack } = definition
  const selection = definition.ticks ?? createSelection(given, definition)

  /** The active row itself, not its index: searches and new pages move the rows. */
  const active = ref() as Ref<Line | undefined>
  /** Whether the active row must be corrected before the user can leave it. */
  const isRefused = ref(false)
  /** A copy of the active row from when it became active: rows that were only opened aren't filed. */
  let untouched: Line | undefined

  const list = useClassedList<Line>({
    findClasses,
    findRows,
    rowFor: selection.rowFor,
    unpaged,
    before: () => activate(),
  })

  /** The locks apply to the bill's own lines, not to goods that were just picked. */
  const isLocked = (row: Line) => given.some(({ uuid }) => uuid === row.uuid) && Boolean(locks?.amount?.(row))

  function refuseLocked(row: Line): void {
    if (isLocked(row)) refuseLockedAmount(locks, row)
  }

  const isActive = (row: Line) => row.uuid === active.value?.uuid
  const placeOfActive = () => list.data.findIndex(isActive)

  /** Fails if the user may not leave the active row. */
  async function check(toSearch = false): Promise<void> {
    try {
      if (active.value) await leave?.(active.value, toSearch)
      isRefused.value = false
    } catch (refusal) {
      isRefused.value = true
      throw refusal
    }
  }

  /** Files the active row, then activates another one, or none. */
  async function activate(row?: Line, toSearch = false): Promise<void> {
    const left = active.value
    if (row) refuseLocked(row)
    if (left) {
      await check(toSearch)
      // The same amount typed again changes nothing.
      if (!isSame(untouched, left)) file(left)
    }
    active.value = row
    untouched = deepCopy(row)
  }

  function file(row: Line): void {
    const refusal = selection.file(row)
    if (refusal) void $qyToast.top(refusal)
  }

  return {
    list,
    active,

    /** Returns all that going back would lose: what is picked, and the row that the user is typing in. */
    picks(): unknown[] {
      const typed = active.value
      const lines = selection.lines.map((line) => (typed && isActive(line) ? typed : line))
      if (typed && !lines.includes(typed)) lines.push(typed)
      const isPicked = (line: Line & PickerRecord) =>
        definition.ticks ? line.checked : isLive(line) && readNumber(line[amount]) !== 0
      return lines.filter(isPicked).map((line: Line & PickerRecord) => {
        const { uuid, unitDTO, bomDTO, assistUnitAmount } = line
        return [uuid, line[amount], unitDTO?.id, bomDTO?.name, assistUnitAmount]
      })
    },

    isActive,
    isRefused,
    placeOfActive,
    activate,
    /** Files the active row before a search, so that the keypad makes room for the phone's keyboard. */
    search: () => activate(undefined, true),

    async changeUnit(row = active.value): Promise<void> {
      const { findUnits, fixedUnits } = definition
      if (!row || fixedUnits) return
      refuseLocked(row)
      definition.changeUnit?.(row, await chooseUnit(row, findUnits))
      if (!isActive(row)) file(row)
    },

    /** Picks the scanned goods, if they come with an amount, and lists them alone. */
    async scan(code: string): Promise<void> {
      await activate()
      const found = await definition.scan?.(code, selection.lines, list.classId)
      const [line, ...others]: Line[] = Array.isArray(found) ? found : found ? [found] : []
      if (!line) return
      const row = selection.rowFor(line)
      if (line[amount] !== undefined) {
        refuseLocked(row)
        file(Object.assign(row, { [amount]: line[amount] }))
      }
      list.showOnly([row, ...others.map(selection.rowFor)])
    },

    /** Activates the row above (-1) or below (1), if there is one. */
    async move(by: -1 | 1): Promise<void> {
      let place = placeOfActive() + by
      for (let row = list.data[place]; row && isLocked(row); row = list.data[place]) place += by
      // If no row follows, the last one stays active.
      if (place === list.data.length) await list.awaitMore()
      const row = list.data[place]
      if (row) await activate(row)
    },

    /** Returns the bill's lines with all changes, including the removed ones. */
    async finish(): Promise<Line[]> {
      await activate()
      return handBack ? selection.lines.map(handBack) : selection.lines
    },
  }
}

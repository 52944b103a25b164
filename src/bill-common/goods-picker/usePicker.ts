import { ref, type Ref } from 'vue'
import { readNumber } from '@/core/pure/numbers'
import { deepCopy, sameRecord } from '@/core/pure/records'
import { $qyToast } from '@/ui/messages'
import { isLive, type BillLine, type LineUnit } from '../lines'
import { refuseLockedAmount } from '../line-list/lineLocks'
import { chooseUnit } from '../line-list/linePopups'
import type { Row } from '@/ui/rows/rows'
import type { Ticks } from '../ticked-picker/ticks'
import type { PickerRecord } from './pickerRecord'
import { createSelection, type SelectionRules } from './selection'
import { useClassedList, type ClassedList, type ClassQuery, type GoodsClass } from './useClassedList'

export interface PickerQuery extends ClassQuery {
  /** For the request: further pages come while the user types on, and cover the keypad only when awaited. */
  loading: boolean
}

export interface PickerDefinition<Line extends BillLine> extends SelectionRules<Line> {
  /** "选择品项" without it. */
  title?: string
  /** What stands for all classes; "全部品项" without it. */
  classTitle?: string
  findClasses: () => Promise<GoodsClass[]>
  /** Line-shaped rows. */
  findRows: (query: PickerQuery) => Promise<Line[]>
  /** One answer holds all rows. */
  unpaged?: boolean
  /** Big classes filter the goods too; otherwise they only hold the small ones. */
  bigClasses?: boolean
  /** The same for an amount in the goods' second unit. */
  changeAssist?: (row: Line) => unknown
  /** For units that can be changed. */
  changeUnit?: (row: Line, unit: LineUnit) => unknown
  /** The units of a row's goods, where they don't come from the cloud server. */
  findUnits?: (row: Line) => Promise<LineUnit[]>
  /** Units can only be read. */
  fixedUnits?: boolean
  /** A tap on a picture shows it large. */
  previews?: boolean
  /** The user may not see the goods' sizes. */
  hidesSpec?: boolean
  /** Texts below the name of a row's goods, such as what they cost. */
  notes?: (row: Line) => readonly string[]
  /** The unit can be tapped in any row, not only above the keypad. */
  unitsInRows?: boolean
  /**
   * Looks up what the handheld's scanner has read, and gives the line to show alone; none if there is
   * nothing to show, and of several the first one is picked. Goods without an amount were only looked up, and are
   * shown as they are picked by now. It may change the picked lines. Must be able to fail.
   */
  scan?: (code: string, picked: Line[], classId: string | number) => Promise<Line | Line[] | undefined>
  /** Before a row is left. When it fails, the row stays active. `toSearch`: for the search field. */
  leave?: (row: Line, toSearch: boolean) => unknown
  /** Completes the lines that are handed back. */
  handBack?: (line: Line) => Line
  /** Rows have a box to tick, and what is ticked is picked. `pickTicked` provides it. */
  ticks?: Ticks<Line>
  /** Lets the user choose another BOM of the row's product. */
  changeBom?: (row: Line) => unknown
  /** Looks at what is picked before it is confirmed. When it fails, nothing has changed. */
  check?: () => unknown
  /** Does something with what is picked before the page closes. When it fails, the page stays open. */
  take?: () => unknown
  /** Below the rows. */
  buttons?: (list: ClassedList<Line>) => readonly { text: string; run: () => unknown }[]
  /** Rows below the search field, such as a switch, over a record of the caller's. */
  settings?: { record: object; rows: readonly Row<object>[] }
}

/** The state of a goods picker: rows of goods, one of which is active under the keypad. */
export function usePicker<Line extends BillLine>(given: readonly Line[], definition: PickerDefinition<Line>) {
  const { amount, findClasses, findRows, unpaged, leave, locks, handBack } = definition
  const selection = definition.ticks ?? createSelection(given, definition)

  /** The record, not its place: searches and pages move the rows. */
  const active = ref() as Ref<Line | undefined>
  /** The active row has to be corrected before it can be left. */
  const isRefused = ref(false)
  /** The user has come to the end of the rows before the next ones arrived. */
  let isAwaited = false
  /** The active row as it was when it became active: one that was only looked at changes nothing. */
  let untouched: Line | undefined

  const list = useClassedList<Line>({
    findClasses,
    findRows: (query) => findRows({ ...query, loading: query.start === 0 || isAwaited }),
    rowFor: selection.rowFor,
    unpaged,
    before: () => activate(),
  })

  /** Goods that were just picked are free: the locks are those of the bill's own lines. */
  const isLocked = (row: Line) => given.some(({ uuid }) => uuid === row.uuid) && Boolean(locks?.amount?.(row))

  function refuseLocked(row: Line): void {
    if (isLocked(row)) refuseLockedAmount(locks, row)
  }

  const isActive = (row: Line) => row.uuid === active.value?.uuid
  const placeOfActive = () => list.data.findIndex(isActive)

  /** Fails while the active row may not be left. */
  async function check(toSearch = false): Promise<void> {
    try {
      if (active.value) await leave?.(active.value, toSearch)
      isRefused.value = false
    } catch (refusal) {
      isRefused.value = true
      throw refusal
    }
  }

  /** Files the active row, then makes another one active, or none. */
  async function activate(row?: Line, toSearch = false): Promise<void> {
    const left = active.value
    if (row) refuseLocked(row)
    if (left) {
      await check(toSearch)
      if (!sameRecord(untouched, left)) file(left)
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

    /** What the user has chosen, with the row that he is typing in: all that going back would lose. */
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
    /** Files the active row for a search: the keypad makes room for the phone's keyboard. */
    search: () => activate(undefined, true),

    async changeUnit(row = active.value): Promise<void> {
      const { findUnits, fixedUnits } = definition
      if (!row || fixedUnits) return
      refuseLocked(row)
      definition.changeUnit?.(row, await chooseUnit(row, findUnits))
      if (!isActive(row)) file(row)
    },

    /** The scanned goods are picked with the amount that they bring, if any. */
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

    /** To the row above (-1) or below (1); nothing at the ends. */
    async move(by: -1 | 1): Promise<void> {
      let place = placeOfActive() + by
      for (let row = list.data[place]; row && isLocked(row); row = list.data[place]) place += by
      // The next keys are meant for a row that is still on its way, and must not change this one. Where none is, the
      // last row stays active.
      if (place === list.data.length && list.loading) {
        isAwaited = true
        await list.loadMore(true).finally(() => (isAwaited = false))
      }
      const row = list.data[place]
      if (row) await activate(row)
    },

    /** The bill's lines as they stand now, the removed ones included. */
    async finish(): Promise<Line[]> {
      await activate()
      return handBack ? selection.lines.map(handBack) : selection.lines
    },
  }
}

import { ref, shallowRef, type Ref } from 'vue'
import { deepCopy, sameRecord } from '@/core/pure/records'
import { $qyToast } from '@/ui/messages'
import { usePagedList } from '@/ui/kit/list'
import { answerOf } from '../answerOf'
import type { BillLine, LineUnit } from '../lines'
import { refuseLockedAmount } from '../line-list/lineLocks'
import { chooseUnit } from '../line-list/linePopups'
import type { Row } from '../rows/rows'
import type { Ticks } from '../ticked-picker/ticks'
import { createSelection, type SelectionRules } from './selection'

/** A big class with its small ones; a small class filters the goods. */
export interface GoodsClass {
  id: string | number
  name: string
  smallType: { id: string | number; name: string }[]
}

export interface PickerQuery {
  /** Empty for all classes. */
  classId: string | number
  isBigClass: boolean
  keyword: string
  start: number
  size: number
  /** For the request: further pages come while the user types on, and cover the keypad only when awaited. */
  loading: boolean
}

export interface PickerDefinition<Line extends BillLine> extends SelectionRules<Line> {
  /** "选择品项" without it. */
  title?: string
  /** What stands for all classes; "全部品项" without it. */
  classTitle?: string
  findClasses: () => PromiseLike<GoodsClass[]>
  /** Line-shaped rows. Not an async function: one that awaits `$qyApi` never tells a failure. */
  findRows: (query: PickerQuery) => PromiseLike<Line[]>
  /** One answer holds all rows. */
  unpaged?: boolean
  /** Big classes filter the goods too; otherwise they only hold the small ones. */
  bigClasses?: boolean
  /** The same for an amount in the goods' second unit. */
  changeAssist?: (row: Line) => unknown
  /** For units that can be changed. */
  changeUnit?: (row: Line, unit: LineUnit) => unknown
  /** The units of a row's goods, where they don't come from the cloud server. */
  findUnits?: (row: Line) => PromiseLike<LineUnit[]>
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
  /** Before a row is left. When it fails, the row stays active. */
  leave?: (row: Line) => unknown
  /** Completes the lines that are handed back. */
  handBack?: (line: Line) => Line
  /** Rows have a box to tick, and what is ticked is picked. `pickTicked` provides it. */
  ticks?: Ticks<Line>
  /** Lets the user choose another BOM of the row's product. */
  changeBom?: (row: Line) => unknown
  /** Before the picked lines are handed back. When it fails, the page stays open. */
  check?: () => unknown
  /** Below the rows. */
  buttons?: (picker: PickerView<Line>) => readonly { text: string; run: () => unknown }[]
  /** Rows below the search field, such as a switch, over a record of the caller's. */
  settings?: { record: object; rows: readonly Row<object>[] }
}

/** What is shown at the moment. */
export interface PickerView<Line> extends Pick<PickerQuery, 'classId' | 'keyword'> {
  rows: Line[]
}

const PAGE = 10

/** The state of a goods picker: rows of goods, one of which is active under the keypad. */
export function usePicker<Line extends BillLine>(given: readonly Line[], definition: PickerDefinition<Line>) {
  const { amount, findClasses, findRows, unpaged, leave, locks, handBack } = definition
  const selection = definition.ticks ?? createSelection(given, definition)

  const classes = shallowRef<GoodsClass[]>([])
  const classId = ref<string | number>('')
  const keyword = ref('')
  /** The record, not its place: searches and pages move the rows. */
  const active = ref() as Ref<Line | undefined>
  /** The active row has to be corrected before it can be left. */
  const isRefused = ref(false)
  /** The user has come to the end of the rows before the next ones arrived. */
  let isAwaited = false
  /** The active row as it was when it became active: one that was only looked at changes nothing. */
  let untouched: Line | undefined

  const page = usePagedList<Line>(
    async (start) => {
      const rows = await answerOf(
        findRows({
          classId: classId.value,
          isBigClass: classes.value.some(({ id }) => id === classId.value),
          keyword: keyword.value,
          start,
          size: PAGE,
          loading: start === 0 || isAwaited,
        }),
      )
      return rows.map(selection.rowFor)
    },
    unpaged ? Infinity : PAGE,
  )

  /** Goods that were just picked are free: the locks are those of the bill's own lines. */
  const isLocked = (row: Line) => given.some(({ uuid }) => uuid === row.uuid) && Boolean(locks?.amount?.(row))

  function refuseLocked(row: Line): void {
    if (isLocked(row)) refuseLockedAmount(locks, row)
  }

  const isActive = (row: Line) => row.uuid === active.value?.uuid
  const placeOfActive = () => page.data.value.findIndex(isActive)

  /** Fails while the active row may not be left. */
  async function check(): Promise<void> {
    try {
      if (active.value) await leave?.(active.value)
      isRefused.value = false
    } catch (refusal) {
      isRefused.value = true
      throw refusal
    }
  }

  /** Files the active row, then makes another one active, or none. */
  async function activate(row?: Line): Promise<void> {
    const left = active.value
    if (row) refuseLocked(row)
    if (left) {
      await check()
      if (!sameRecord(untouched, left)) file(left)
    }
    active.value = row
    untouched = deepCopy(row)
  }

  function file(row: Line): void {
    const refusal = selection.file(row)
    if (refusal) void $qyToast.top(refusal)
  }

  async function search(): Promise<void> {
    await activate()
    await page.reload()
  }

  return {
    classes,
    classId,
    keyword,
    active,
    rows: page.data,
    loading: page.loading,
    loadFinished: page.loadFinished,
    failed: page.listError,
    loadMore: page.loadMore,
    isActive,
    isRefused,
    placeOfActive,
    activate,
    check,
    search,

    async open(): Promise<void> {
      const [found] = await Promise.all([answerOf(findClasses()), page.reload()])
      classes.value = found
    },

    async chooseClass(id: string | number): Promise<void> {
      await activate()
      classId.value = id
      keyword.value = ''
      await page.reload()
    },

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
      const found = await definition.scan?.(code, selection.lines, classId.value)
      const [line, ...others]: Line[] = Array.isArray(found) ? found : found ? [found] : []
      if (!line) return
      const row = selection.rowFor(line)
      if (line[amount] !== undefined) {
        refuseLocked(row)
        file(Object.assign(row, { [amount]: line[amount] }))
      }
      page.showOnly([row, ...others.map(selection.rowFor)])
    },

    /** To the row above (-1) or below (1); nothing at the ends. */
    async move(by: -1 | 1): Promise<void> {
      let place = placeOfActive() + by
      for (let row = page.data.value[place]; row && isLocked(row); row = page.data.value[place]) place += by
      // The next keys are meant for a row that is still on its way, and must not change this one.
      if (place === page.data.value.length && !page.loadFinished.value) {
        isAwaited = true
        await page.loadMore(true).finally(() => (isAwaited = false))
      }
      const row = page.data.value[place]
      if (row) await activate(row)
    },

    /** The bill's lines as they stand now, the removed ones included. */
    async finish(): Promise<Line[]> {
      await activate()
      return handBack ? selection.lines.map(handBack) : selection.lines
    },
  }
}

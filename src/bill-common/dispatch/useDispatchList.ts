import { computed, reactive, ref } from 'vue'
import { compareDateRange } from '@/core/pure/dates'
import { sameRecord } from '@/core/pure/records'
import { orderFilterDate, orderFilterEndDate, orderFilterStartDate } from '@/core/state/listDates'
import { store } from '@/core/state/store'
import type { RequestFlags } from '@/server'
import { usePagedList } from '@/ui/kit/list'
import { Stopped, runAction } from '@/ui/messages'
import { orderListIsSelectAll, orderListOnSelectAll } from '@/bill-common/orderActions'
import type { ListedBill } from '../bill-list/useBillList'
import { followStart } from '../bill-list/followStart'
import { useKeptList } from '../bill-list/useKeptList'
import { dateRange, type J4Form } from '../j4/j4List'
import type { ShowRow } from '@/ui/rows/rows'
import { tellMoved } from '../tellMoved'
import { sentChoices } from './choices'

/** Only the first rows are loaded; the user finds others by the filter. */
const SIZE = 50

export interface DispatchList<Row extends ListedBill> {
  /** The screen on which rows may change. */
  details: string
  /** Returns the first values of the filter, besides its dates. */
  start: () => J4Form
  /** Completes a new filter with data from the server. */
  preset: (filter: J4Form) => Promise<unknown>
  find: (body: object, flags?: RequestFlags) => Promise<Row[]>
  /** Returns whether rows that were ticked one by one stay ticked when the list is read again. */
  keepsTicks?: () => boolean
}

/** The rows for both dates of the period, which is a week at most: a date further away moves the other one. */
export const periodRows = (after: () => unknown): ShowRow<J4Form>[] =>
  dateRange(
    {
      begin: 'businessDateStart',
      end: 'businessDateEnd',
      rules: {
        startFor: orderFilterStartDate,
        endFor: orderFilterDate,
        holds: (begin, end) => compareDateRange(begin, end, 7),
      },
    },
    after,
  )

const usualPeriod = (): object => ({
  businessDateStart: orderFilterStartDate(),
  businessDateEnd: orderFilterEndDate(),
})

/** The state of a kept list with its filter on the same page, for `DispatchListPage`. Ticked rows are dispatched. */
export function useDispatchList<Row extends ListedBill>({
  details,
  start,
  preset,
  find,
  keepsTicks = () => false,
}: DispatchList<Row>) {
  const filter = ref<J4Form>({})
  const keyword = ref('')
  /** The dates that the filter starts with. */
  let period = usualPeriod()
  let lacksPreset = false
  let searchesKeyword = true
  /** The last request for the list, and the one whose answer it shows. */
  let [asked, shown] = [{}, {}]
  /** The ids of the rows that were ticked one by one. */
  const keptTicks = new Set<string>()

  /** Moves the filter on to today if the list is open over midnight. */
  function followDay(): void {
    const now = usualPeriod()
    filter.value = followStart(filter.value, period, now)
    period = now
  }

  async function read(): Promise<Row[]> {
    followDay()
    if (lacksPreset) await preset(filter.value)
    lacksPreset = false
    const body = {
      ...{ start: 0, size: SIZE, paged: true },
      ...(searchesKeyword ? { keyword: keyword.value } : { length: SIZE }),
      ...sentChoices(filter.value),
    }
    store.SETSTATE({ billListPostParams: body })
    asked = body
    const rows = await find(body)
    shown = body
    if (!keepsTicks()) keptTicks.clear()
    for (const row of rows) row.checked = keptTicks.has(row.id)
    return rows
  }
  const page = usePagedList(read, SIZE)
  const rows = page.data

  function reload(withKeyword = true): Promise<void> {
    searchesKeyword = withKeyword
    return page.reload()
  }

  /** Reads the list again after its rows were dealt with. They must not return, nor their ticks. */
  function readAnew(): Promise<void> {
    keptTicks.clear()
    page.showOnly([])
    return reload()
  }

  const tickedRows = () => rows.value.filter(({ checked }) => checked)

  /**
   * Reads the ticked rows again before they are dispatched, since others work on them, too. If their figures have
   * changed, or the list on the screen is that of an earlier filter, it shows them, and ends the action.
   */
  async function lookAgain(figures: readonly (keyof Row)[]): Promise<void> {
    const found = await find(asked, { reads: false })
    const ticked = new Map(tickedRows().map((row) => [row.id, row]))
    const now = found.filter(({ id }) => ticked.has(id))
    const isSame = (row: Row) => figures.every((field) => row[field] === ticked.get(row.id)?.[field])
    if (sameRecord(asked, shown) && now.length === ticked.size && now.every(isSame)) return
    shown = asked
    for (const row of found) row.checked = ticked.has(row.id)
    page.showOnly(found)
    await tellMoved()
    throw new Stopped()
  }

  useKeptList({
    details,
    hasTicks: () => rows.value.some(({ checked }) => checked),
    readAgain() {
      keptTicks.clear()
      void runAction(reload)
    },
    begin() {
      keyword.value = ''
      filter.value = { ...period, ...start() }
      lacksPreset = true
      void runAction(readAnew)
    },
  })

  const allTicked = computed(() => orderListIsSelectAll(() => rows.value))

  return reactive({
    filter,
    keyword,
    rows,
    refreshing: page.refreshing,
    failed: page.listError,
    isKnown: page.isKnown,
    isCut: computed(() => rows.value.length >= SIZE),
    allTicked,
    reload,
    readAnew,
    lookAgain,
    ticked: tickedRows,

    tick(row: Row): void {
      row.checked = !row.checked
      if (row.checked) keptTicks.add(row.id)
      else keptTicks.delete(row.id)
    },
    tickAll: () => orderListOnSelectAll(rows.value, () => true, !allTicked.value),
  })
}

import { computed, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { deepCopy } from '@/core/pure/records'
import type { ReportRecord } from '@/core/pure/reportCatalogue'
import { store } from '@/core/state/store'
import FilterPage from '@/bill-common/bill-list/FilterPage.vue'
import type { ListFilter } from '@/bill-common/bill-list/useBillList'
import { openPopup } from '@/ui/popups/popups'
import { Stopped } from '@/ui/messages'
import { nothing } from './choices'
import {
  frozenAmong,
  searchRows,
  sortRows,
  withLooks,
  type ReportColumn,
  type ReportRow,
  type Sorting,
} from './columns'
import type { Fields, Filter, ReportDefinition } from './definition'
import type { Plan } from './sources'

/** The choices on the column page; they take effect when confirmed. */
export interface ColumnChoice {
  columns: readonly ReportColumn[]
  plan?: Plan
  /** The column that the user froze, and the name of that choice. */
  frozen: { code: string; shown: string }
}

/** The state of an open report: columns, rows, and the filter that they were loaded with. */
export function useReport(definition: ReportDefinition, record: ReportRecord) {
  const { source, pairs, keptOnReset = [] } = definition

  const columns = shallowRef<readonly ReportColumn[]>([])
  const plan = shallowRef<Plan>()
  const plansOfServer = shallowRef<readonly Plan[]>()
  const plans = computed<readonly Plan[]>(() => plansOfServer.value ?? store.reportPlansGetter(record.id))

  const frozen = shallowRef({ code: '', shown: '' })
  const isFreezing = computed(() => store.reportFrozenColGetter(record.id))
  const frozenCode = computed(() =>
    isFreezing.value ? frozenAmong(columns.value, definition.frozenColumn, frozen.value.code) : '',
  )

  /** Whether rows have been loaded, even an empty list; before that there is no sum row. */
  const hasRows = ref(false)
  const loadedRows = shallowRef<readonly ReportRow[]>([])
  const foundRows = shallowRef<readonly ReportRow[]>([])
  const sorting = ref<Sorting>()
  const rows = computed(() => {
    const { value: sort } = sorting
    const isShown = columns.value.some(({ code, selected }) => selected && code === sort?.code)
    return sort && isShown ? sortRows(foundRows.value, sort) : foundRows.value
  })

  /** The last confirmed filter; empty at first. */
  let filter: Partial<Filter> = {}
  const form = reactive<Filter>({ ...pairs, ...definition.values?.() } as Filter)
  let lastBody: Fields = {}

  // A report can take half an hour to load. Leaving the screen cancels the request and its loading indicator.
  let request = new AbortController()
  let hasLeft = false
  onScopeDispose(() => {
    hasLeft = true
    request.abort()
  })
  const unlessLeft = async <T>(answer: T | Promise<T>): Promise<T> => {
    const value = await answer
    if (hasLeft) throw new Stopped()
    return value
  }

  const listOf = <T>(answer: readonly T[] | undefined) =>
    Array.isArray(answer) ? (answer as readonly T[]) : []

  async function readColumns(of?: Plan): Promise<readonly ReportColumn[]> {
    return listOf(await unlessLeft(source.columns(of, filter)))
  }

  /** Loads the plan that the report opens with, and its columns, if that hasn't succeeded yet. */
  async function readPlan(): Promise<void> {
    if (columns.value.length) return
    if (source.plans) plansOfServer.value ??= listOf(await unlessLeft(source.plans()))
    plan.value ??= plans.value[0]
    columns.value = withLooks(await readColumns(plan.value), record)
  }

  function setRows(list: readonly ReportRow[]): void {
    loadedRows.value = list
    foundRows.value = list
  }

  async function load(body: Fields): Promise<void> {
    if (!definition.columnsByFilter) await readPlan()
    const shown = columns.value.filter(({ selected }) => selected)
    lastBody = { ...body, validcols: shown.map(({ code }) => code).join(',') }
    request.abort()
    request = new AbortController()
    setRows(listOf(await source.rows(lastBody, { filter, signal: request.signal })))
    hasRows.value = true
  }

  async function open(): Promise<void> {
    if (!definition.start) return
    await readPlan()
    const body = await unlessLeft(definition.start(filter))
    if (body) await load(body)
  }

  function reset(): object {
    const values = Object.entries({ ...pairs, ...definition.values?.() })
    const emptied = Object.fromEntries(values.filter(([field]) => !keptOnReset.includes(field)))
    return { ...emptied, ...definition.refill?.(filter) }
  }

  /**
   * Fills in the form: chosen entries as they were last confirmed, all other values
   * as they were last entered.
   */
  function prepareForm(): void {
    if (Object.keys(filter).length === 0) {
      Object.assign(form, reset())
      return
    }
    for (const pair of Object.keys(pairs)) {
      if (keptOnReset.includes(pair)) continue
      form[pair] = filter[pair] ?? pairs[pair] ?? nothing
    }
  }

  function refusal(): string | false | undefined {
    const reason = definition.refusal?.(form)
    if (reason && definition.keepsRefused) filter = deepCopy(form)
    return reason
  }

  async function openFilter(): Promise<void> {
    prepareForm()
    const { rows, body } = definition
    const page = { rows, reset, refusal, body }
    await openPopup(FilterPage, { form, filter: page as object as ListFilter<object> })
    filter = deepCopy(form)
    if (definition.columnsByFilter) {
      columns.value = []
      setRows([])
      hasRows.value = false
      columns.value = withLooks(await readColumns(), record)
    }
    await load(body(filter as Filter))
  }

  return {
    frozenChoices: definition.frozenChoices,
    hasOnePlan: definition.hasOnePlan,
    columns,
    plan,
    plans,
    frozen,
    isFreezing,
    frozenCode,
    rows,
    hasRows,
    loadedRows,
    sorting,
    open,
    openFilter,
    search: (text: string) => (foundRows.value = searchRows(loadedRows.value, record.searchColumsKey, text)),
    switchFreezing: () => store.SET_REPORT_FROZEN_COL({ [record.id]: !isFreezing.value }),
    columnsOf: readColumns,
    /** Applies a new choice of columns, and repeats the last data request. */
    async chooseColumns(chosen: ColumnChoice): Promise<void> {
      plan.value = chosen.plan
      frozen.value = chosen.frozen
      columns.value = withLooks(chosen.columns, record)
      await load(lastBody)
    },
  }
}

export type OpenReport = ReturnType<typeof useReport>

import { computed, reactive, ref, type Ref } from 'vue'
import type { BillFamilyName } from '@/core/pure/billFamilies'
import {
  stateFilters,
  type StateChoice,
  type StateFilter,
  type StateFilterName,
} from '@/core/pure/stateTables'
import { takeListPreset } from '@/core/router'
import { store } from '@/core/state/store'
import { runAction } from '@/ui/messages'
import { orderListIsSelectAll, orderListOnSelectAll } from '@/ui/messages/orderActions'
import { usePagedList } from '@/ui/kit/list'
import { answerOf } from '../answerOf'
import type { AnyFamily } from '../family'
import { openPopup } from '../popups/popups'
import type { Row } from '../rows/rows'
import FilterPage from './FilterPage.vue'
import { useKeptList } from './useKeptList'

const PAGE = 50

export interface ListedBill {
  id: string
  /** Ticked in batch mode. */
  checked?: boolean
}

export interface ListTab {
  type: StateFilterName
  /** The choice at the start; null is the one without a filter. */
  initial: string | null
  body: (choice: StateChoice) => object
}

export interface ListFilter<Form extends object> {
  rows: readonly Row<Form>[]
  /** The values that 重置 sets. Fields that it leaves out stay as chosen. */
  reset: () => Partial<Form>
  /** Says why the form cannot be confirmed. */
  refusal?: (form: Form) => string | false | undefined
  /** What a confirmed form adds to the request. */
  body: (form: Form) => object
}

export interface BatchAction<Bill extends ListedBill> {
  text: string
  right: string
  run: (list: BatchList<Bill>) => unknown
}

/** What a batch action works with. */
export interface BatchList<Bill extends ListedBill> {
  /** The ticked bills, in the order of the list. */
  ticked: () => Bill[]
  reload: () => Promise<void>
  endSelecting: () => void
}

export interface BillListDefinition<Bill extends ListedBill, Form extends object> {
  family: AnyFamily
  tabs: readonly ListTab[]
  filter: ListFilter<Form>
  /** What the request holds while no filter is confirmed. */
  unfiltered: () => object
  /** Not an async function: one that awaits `$qyApi` never tells a failure. */
  find: (body: object) => PromiseLike<Bill[]>
  /** More bills come when the end is reached; otherwise the first 50 are all that shows. */
  paged?: boolean
  /** Audited bills take no part in batch mode. */
  isAudited: (bill: Bill) => boolean
  batch?: readonly BatchAction<Bill>[]
  /** Takes over what the home screen hands on with a to-do. */
  applyPreset?: (preset: Record<string, unknown>, list: Preset<Form>) => void
}

interface Preset<Form> {
  /** The chosen ids of the tabs. */
  choices: (string | null)[]
  /** Filters as if the user had confirmed this form. */
  confirm: (form: Partial<Form>) => void
}

/** The state of a kept list screen, for `BillListPage`. */
export function useBillList<Bill extends ListedBill, Form extends object>(
  definition: BillListDefinition<Bill, Form>,
) {
  const { family, tabs, filter, paged = false, isAudited, batch = [] } = definition
  const choices = ref(tabs.map(({ initial }) => initial))
  const selecting = ref(false)
  /** The rows of the filter page, which keep what they showed last. */
  const form = reactive<object>({}) as Form
  let confirmed = false
  let body: object = {}

  function tabFields(): object {
    const fields = tabs.map(({ type, body: fieldsOf }, index) => {
      const { actions }: StateFilter = stateFilters[type]
      const choice = actions.find(({ id }) => id === choices.value[index])
      return choice && fieldsOf(choice)
    })
    return Object.assign({}, ...fields)
  }

  const page = usePagedList<Bill>((start) => {
    // Further pages belong to the request that the list was filled with, whatever was chosen since.
    if (start === 0) body = { ...(confirmed ? filter.body(form) : definition.unfiltered()), ...tabFields() }
    const request = { start, size: PAGE, ...(paged && { length: PAGE }), paged: true, ...body }
    store.SETSTATE({ billListPostParams: request })
    return answerOf(definition.find(request))
  }, PAGE)

  function reset(): void {
    choices.value = tabs.map(({ initial }) => initial)
    selecting.value = false
    confirmed = false
  }

  function confirm(values: Partial<Form> = {}): void {
    Object.assign(form, values)
    confirmed = true
  }

  useKeptList({
    details: family.details,
    fromDetails: () => void page.reload(),
    fromHome() {
      reset()
      const preset = takeListPreset(family.list as BillFamilyName)
      if (preset) {
        definition.applyPreset?.(preset, {
          choices: choices.value,
          confirm: (values) => confirm({ ...filter.reset(), ...values }),
        })
      }
      void page.reload()
    },
  })

  const open = computed(() => page.data.value.filter((bill) => !isAudited(bill)))
  const batchList: BatchList<Bill> = {
    ticked: () => page.data.value.filter(({ checked }) => checked),
    reload: page.reload,
    endSelecting: () => (selecting.value = false),
  }

  return reactive({
    family,
    tabs,
    choices,
    selecting,
    bills: page.data as Ref<Bill[]>,
    shownBills: computed(() => (selecting.value ? open.value : page.data.value)),
    refreshing: page.refreshing,
    loadFinished: computed(() => !paged || page.loadFinished.value),
    failed: page.listError,
    allTicked: computed(() => orderListIsSelectAll(() => open.value)),
    reload: page.reload,
    loadMore: page.loadMore,

    choose(tab: number, { id }: StateChoice): void {
      choices.value[tab] = id
      void page.reload()
    },

    tickAll(ticked: boolean): void {
      orderListOnSelectAll(open.value, () => true, ticked)
    },

    async openFilter(): Promise<void> {
      if (!confirmed) Object.assign(form, filter.reset())
      await openPopup(FilterPage, { form, filter: filter as object as ListFilter<object> })
      confirm()
      await page.reload()
    },

    batch: batch.map(({ text, right, run }) => ({
      text,
      right,
      run: () => runAction(() => run(batchList)),
    })),
  })
}

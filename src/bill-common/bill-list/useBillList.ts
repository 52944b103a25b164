import { computed, reactive, ref } from 'vue'
import type { BillFamilyName } from '@/core/pure/billFamilies'
import type { BillFunction } from '@/core/pure/permissionTables'
import {
  stateFilters,
  type StateChoice,
  type StateFilter,
  type StateFilterName,
} from '@/core/pure/stateTables'
import { router, takeListPreset } from '@/core/router'
import { store } from '@/core/state/store'
import { orderListIsSelectAll, orderListOnSelectAll } from '@/bill-common/orderActions'
import { usePagedList } from '@/ui/kit/list'
import { Stopped, runAction } from '@/ui/messages'
import type { AnyFamily } from '../family'
import { knowBills } from '../findMade'
import { newsOf, newsWatch } from '../versions/news'
import type { Row } from '@/ui/rows/rows'
import { tellMoved } from '../tellMoved'
import { useKeptList } from './useKeptList'
import { useListFilter } from './useListFilter'

export const PAGE = 50

export interface ListedBill {
  id: string
  /** Ticked in batch mode. */
  checked?: boolean
}

export interface ListTab {
  /** A list of states, or the name of a shared one. */
  type: StateFilterName | StateFilter
  /** The id that is chosen at first; null for the choice without a filter. */
  initial: string | null
  body: (choice: StateChoice) => object
}

export interface ListFilter<Form extends object> {
  rows: readonly Row<Form>[]
  /** Returns the values that 重置 sets. Missing fields stay as chosen. */
  reset: (form: Partial<Form>) => Partial<Form>
  /**
   * The content of the filter page after the user went back without confirming: what was confirmed last, or an
   * empty form. By default, it keeps his choices. The list goes by the confirmed filter in any case.
   */
  afterBack?: 'confirmed' | 'empty'
  /** Returns values that the page shows each time it opens, whatever was chosen before. */
  opensWith?: () => Partial<Form>
  /** Returns why the form can't be confirmed. */
  refusal?: (form: Form) => string | false | undefined
  /**
   * Returns the request's fields for a confirmed form, in which a to-do may set only some. `isAgain`: the bills
   * of the last search are read again.
   */
  body: (form: Partial<Form>, isAgain?: boolean) => object
}

/** A button below the list. */
interface ListButton {
  text: string
  /** "primary" by default. */
  type?: 'primary' | 'info' | 'warning' | 'danger'
  /** The function that the user needs a right for, without the type of bills. */
  right?: BillFunction
  shown?: () => boolean
}

export interface BatchAction<Bill extends ListedBill> extends ListButton {
  run: (list: BatchList<Bill>) => unknown
}

/** The list, as batch actions use it. */
export interface BatchList<Bill extends ListedBill> {
  /** Returns the ticked bills, in the order of the list. */
  ticked: () => Bill[]
  /** Ticks these bills, as far as batch mode shows them. */
  tick: (ids: readonly string[]) => void
  /** Reads the ticked bills again. If others have changed them, it shows the changes, and ends the action. */
  lookAgain: () => Promise<void>
  reload: () => Promise<void>
  endSelecting: () => void
}

export interface BillListDefinition<Bill extends ListedBill, Form extends object> {
  family: AnyFamily
  /** Without tabs, the page starts with the bills. */
  tabs?: readonly ListTab[]
  /** Fields that all requests contain. */
  fixed?: object
  filter: ListFilter<Form>
  /** Returns the request's fields while no filter is confirmed. */
  unfiltered: () => object
  find: (body: object) => Promise<Bill[] | null | undefined>
  /** Loads further pages at the end of the list; otherwise only the first 50 bills can be shown. */
  paged?: boolean
  /**
   * Returns whether a bill is audited, and left out of batch mode. Without it, all bills take part, and the box
   * for all of them is ticked in an empty list.
   */
  isAudited?: (bill: Bill) => boolean
  /**
   * Batch mode also shows audited bills, which can be ticked one by one. "counted": the box for all bills stays
   * empty until they are ticked, too.
   */
  showsAudited?: boolean | 'counted'
  /** Users who may use the first action can enter batch mode. */
  batch?: readonly BatchAction<Bill>[]
  /** The list is always in batch mode. */
  alwaysSelecting?: boolean
  /** Buttons beside the one for new bills. */
  buttons?: readonly BatchAction<Bill>[]
  /** Whether the user may create bills, where the right "add" alone isn't enough. */
  canAdd?: () => boolean
  /** Returns filters that are set again each time the list is read. The filter page can change them until then. */
  presetFilters?: () => Promise<Partial<Form> | undefined>
  /** Applies the fields that the home screen passes on with a to-do. */
  applyPreset?: (preset: Record<string, unknown>, list: Preset<Form>) => void
}

export interface Preset<Form> {
  /** The ids that are chosen in the tabs. */
  choices: (string | null)[]
  /** Filters by these values alone. */
  confirm: (values: Partial<Form>) => void
}

/** The state of a kept list screen, for `BillListPage`. */
export function useBillList<Bill extends ListedBill, Form extends object>(
  definition: BillListDefinition<Bill, Form>,
) {
  const { family, tabs = [], fixed, paged = false, isAudited = () => false } = definition
  const { batch = [], alwaysSelecting = false, buttons = [], canAdd = () => family.can('add') } = definition
  const choices = ref(tabs.map(({ initial }) => initial))
  const selecting = ref(alwaysSelecting)
  const filter = useListFilter(definition)

  function tabFields(): object {
    const fields = tabs.map(({ type, body: fieldsOf }, index) => {
      const { actions }: StateFilter = typeof type === 'string' ? stateFilters[type] : type
      const choice = actions.find(({ id }) => id === choices.value[index])
      return choice && fieldsOf(choice)
    })
    return Object.assign({}, ...fields)
  }

  /** The tabs and filter of the last search. */
  let body: object = {}
  const requestFrom = (start: number) => ({ start, size: PAGE, paged: true, ...body })

  const page = usePagedList<Bill>((start) => {
    // Further pages belong to the last search, whatever the user has chosen since.
    if (start === 0) body = { ...fixed, ...filter.fields(), ...tabFields() }
    const request = requestFrom(start)
    store.SETSTATE({ billListPostParams: request })
    return definition.find(request).then((found) => {
      knowBills(found ?? [])
      return found
    })
  }, PAGE)

  /** Loads the bills of the present tabs and filter, from the start. */
  const search = () => filter.preset().then(page.reload)
  /** Updates the shown bills, and keeps the user's place in the list. */
  const reload = () => filter.preset().then(page.readAgain)

  function reset(): void {
    choices.value = tabs.map(({ initial }) => initial)
    selecting.value = alwaysSelecting
    filter.clear()
  }

  useKeptList({
    details: family.details,
    hasTicks: () => bills.value.some(({ checked }) => checked),
    readAgain: () => void runAction(reload),
    begin() {
      reset()
      const preset = takeListPreset(family.list as BillFamilyName)
      if (preset) definition.applyPreset?.(preset, { choices: choices.value, confirm: filter.confirm })
      void runAction(search)
    },
  })

  /** New bills push known ones to the next page, where they come again. */
  const bills = computed(() => {
    const known = new Set<string>()
    return page.data.value.filter(({ id }) => !known.has(id) && known.add(id))
  })
  const open = computed(() => bills.value.filter((bill) => !isAudited(bill)))
  const shownBills = computed(() => (selecting.value && !definition.showsAudited ? open.value : bills.value))
  const countsAll = !definition.isAudited || definition.showsAudited === 'counted'

  /**
   * Returns the present state of some bills, by id. Added or removed bills may have moved them, so it also
   * searches the pages before and after.
   */
  async function findAgain(some: readonly Bill[]): Promise<Map<string, Bill>> {
    const now = new Map<string, Bill>()
    for (const moved of [0, PAGE, -PAGE]) {
      const missing = some.filter(({ id }) => !now.has(id))
      const startOf = (bill: Bill) => Math.floor(page.data.value.indexOf(bill) / PAGE) * PAGE + moved
      const starts = [...new Set(missing.map(startOf))].filter((from) => from >= 0)
      const pages = await Promise.all(starts.map((from) => definition.find(requestFrom(from))))
      for (const bill of pages.flatMap((found) => found ?? [])) now.set(bill.id, bill)
    }
    return now
  }

  const isWorthASight = newsWatch()
  const batchList: BatchList<Bill> = {
    ticked: () => bills.value.filter(({ checked }) => checked),
    tick: (ids) => orderListOnSelectAll(shownBills.value, ({ id }) => ids.includes(id), true),
    async lookAgain() {
      const seen = batchList.ticked()
      const now = await findAgain(seen)
      const newsOfBill = (bill: Bill) =>
        newsOf(now.get(bill.id) ?? { isGone: true }, [bill]).map((field) => `${bill.id}.${field}`)
      if (!isWorthASight(seen.flatMap(newsOfBill))) return
      await reload()
      batchList.tick(seen.map(({ id }) => id))
      await tellMoved()
      throw new Stopped()
    },
    reload,
    endSelecting: () => (selecting.value = alwaysSelecting),
  }

  const shownButtons = <Button extends ListButton>(list: readonly Button[]) =>
    list.filter(({ right, shown }) => (!right || family.can(right)) && (shown?.() ?? true))

  return reactive({
    family,
    tabs,
    choices,
    selecting,
    searches: page.searches,
    isFiltered: filter.isOn,
    bills,
    shownBills,
    refreshing: page.refreshing,
    loadFinished: computed(() => !paged || page.loadFinished.value),
    isCut: computed(() => !paged && !page.loadFinished.value),
    failed: page.listError,
    isKnown: page.isKnown,
    allTicked: computed(() =>
      countsAll ? bills.value.every(({ checked }) => checked) : orderListIsSelectAll(() => open.value),
    ),
    search,
    loadMore: page.loadMore,

    choose(tab: number, { id }: StateChoice): void {
      choices.value[tab] = id
      void runAction(search)
    },

    tickAll(ticked: boolean): void {
      orderListOnSelectAll(open.value, () => true, ticked)
    },

    async openFilter(): Promise<void> {
      await filter.open()
      await page.reload()
    },

    /** Whether the header has the button for batch mode. */
    offersSelecting: computed(() => !alwaysSelecting && shownButtons(batch.slice(0, 1)).length > 0),
    alwaysSelecting,
    /** The buttons below the list, which depend on batch mode. */
    buttons: computed((): (ListButton & { run: () => unknown })[] => {
      const given = shownButtons(selecting.value ? batch : buttons).map((action) => ({
        ...action,
        run: () => action.run(batchList),
      }))
      if (selecting.value) return given
      const { create } = family
      const add = { text: '添加单据', run: () => router.push({ name: create }) }
      return [...(create && canAdd() ? [add] : []), ...given]
    }),
  })
}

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

const PAGE = 50

export interface ListedBill {
  id: string
  /** Ticked in batch mode. */
  checked?: boolean
}

export interface ListTab {
  /** A list of states, or the name of a shared one. */
  type: StateFilterName | StateFilter
  /** The choice at the start; null is the one without a filter. */
  initial: string | null
  body: (choice: StateChoice) => object
}

export interface ListFilter<Form extends object> {
  rows: readonly Row<Form>[]
  /** The values that 重置 sets. Fields that it leaves out stay as chosen. */
  reset: (form: Partial<Form>) => Partial<Form>
  /**
   * What the page shows after the user has gone back: what was confirmed last, or an empty form, while the list
   * goes on by what was confirmed. Without it, all that was chosen still stands there.
   */
  afterBack?: 'confirmed' | 'empty'
  /** What the page shows each time it opens, whatever was chosen before. */
  opensWith?: () => Partial<Form>
  /** Says why the form cannot be confirmed. */
  refusal?: (form: Form) => string | false | undefined
  /**
   * What a confirmed form adds to the request. A to-do confirms some fields alone. `isAgain`: the bills that the
   * filter page has found are read again.
   */
  body: (form: Partial<Form>, isAgain?: boolean) => object
}

/** A button below the list. */
interface ListButton {
  text: string
  /** "primary" without it. */
  type?: 'primary' | 'info' | 'warning' | 'danger'
  /** The function that the user needs, without the bill type. */
  right?: BillFunction
  shown?: () => boolean
}

export interface BatchAction<Bill extends ListedBill> extends ListButton {
  run: (list: BatchList<Bill>) => unknown
}

/** What a batch action works with. */
export interface BatchList<Bill extends ListedBill> {
  /** The ticked bills, in the order of the list. */
  ticked: () => Bill[]
  /** Ticks those of the bills that batch mode shows. */
  tick: (ids: readonly string[]) => void
  /** Ends the action, with the sight of it, where others have changed ticked bills since the list has shown them. */
  lookAgain: () => Promise<void>
  reload: () => Promise<void>
  endSelecting: () => void
}

export interface BillListDefinition<Bill extends ListedBill, Form extends object> {
  family: AnyFamily
  /** None: the page begins with the bills. */
  tabs?: readonly ListTab[]
  /** What every request holds. */
  fixed?: object
  filter: ListFilter<Form>
  /** What the request holds while no filter is confirmed. */
  unfiltered: () => object
  find: (body: object) => Promise<Bill[] | null | undefined>
  /** More bills come when the end is reached; otherwise the first 50 are all that shows. */
  paged?: boolean
  /** Audited bills take no part in batch mode; without the function all bills do, and none at all are all of them. */
  isAudited?: (bill: Bill) => boolean
  /**
   * Audited bills stay in sight in batch mode, and can be ticked one by one. "counted": not all are ticked
   * until they are, too.
   */
  showsAudited?: boolean | 'counted'
  /** Whoever may use the first one can enter batch mode. */
  batch?: readonly BatchAction<Bill>[]
  /** The list is never out of batch mode. */
  alwaysSelecting?: boolean
  /** Beside the button for new bills. */
  buttons?: readonly BatchAction<Bill>[]
  /** Whether the user may make bills, where that takes more than the right "add". */
  canAdd?: () => boolean
  /** Filters that each reading of the list sets anew; what the filter page confirms holds until then. */
  presetFilters?: () => Promise<Partial<Form> | undefined>
  /** Takes over what the home screen hands on with a to-do. */
  applyPreset?: (preset: Record<string, unknown>, list: Preset<Form>) => void
}

export interface Preset<Form> {
  /** The chosen ids of the tabs. */
  choices: (string | null)[]
  /** Filters by these values, and by nothing else. */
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

  /** The tabs and the filter that the shown bills were asked for with. */
  let body: object = {}
  const requestFrom = (start: number) => ({
    start,
    size: PAGE,
    ...(paged && { length: PAGE }),
    paged: true,
    ...body,
  })

  const page = usePagedList<Bill>((start) => {
    // Further pages belong to the request that the list was filled with, whatever was chosen since.
    if (start === 0) body = { ...fixed, ...filter.fields(), ...tabFields() }
    const request = requestFrom(start)
    store.SETSTATE({ billListPostParams: request })
    return definition.find(request).then((found) => {
      knowBills(found ?? [])
      return found
    })
  }, PAGE)

  /** Shows the bills of the present tabs and filter, from the first one on. */
  const search = () => filter.preset().then(page.reload)
  /** Brings the shown bills up to date, and leaves the user where he is among them. */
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

  /** New bills push known ones on to the next page, which brings them again. */
  const bills = computed(() => {
    const known = new Set<string>()
    return page.data.value.filter(({ id }) => !known.has(id) && known.add(id))
  })
  const open = computed(() => bills.value.filter((bill) => !isAudited(bill)))
  const shownBills = computed(() => (selecting.value && !definition.showsAudited ? open.value : bills.value))
  const countsAll = !definition.isAudited || definition.showsAudited === 'counted'

  /**
   * What the list's pages say of some of its bills by now, by id. Bills that others have added or removed since move the
   * rest by a page at most.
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

    /** Whether the header has the button that begins and ends batch mode. */
    offersSelecting: computed(() => !alwaysSelecting && shownButtons(batch.slice(0, 1)).length > 0),
    alwaysSelecting,
    /** Those below the list, in batch mode or out of it. */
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

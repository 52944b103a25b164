import { setDate, setDateTime } from '@/core/pure/dates'
import { isLost } from '@/core/pure/envelope'
import type { BillFunction } from '@/core/pure/permissionTables'
import type { StateChoice } from '@/core/pure/stateTables'
import {
  orderFilterDate,
  orderFilterEndDate,
  orderFilterRangeDate,
  orderFilterStartDate,
} from '@/core/state/listDates'
import { store } from '@/core/state/store'
import { callApi, userUrl } from '@/server'
import { $qyToast, showConfirm, runAction, fallBackTo } from '@/ui/messages'
import { all, choiceRow, findGoods } from '../bill-list/filterRows'
import {
  PAGE,
  type BatchAction,
  type BillListDefinition,
  type ListedBill,
  type ListFilter,
  type ListTab,
} from '../bill-list/useBillList'
import { inEdition } from '../editions'
import type { Named } from '../family'
import { findEntries } from '../findEntries'
import type { BillLine } from '../lines'
import type { Choice } from '@/ui/popups/choices'
import { tickEntries, type Lookup, type LookupPaging } from '@/ui/popups/lookUp'
import { dateRow, lookupRow, type LookupRow, type Row, type ShowRow } from '@/ui/rows/rows'
import type { Approval } from './approval'
import type { J4Family } from './j4Family'
import type { J4Header } from './j4Header'

// Shared by the lists of the on-premises server's bills. Tabs and filter rows are named like the fields of
// the request, which is built from them.

/** The choices of the filter page, by field. Rows for texts, dates and several entries keep these here, too. */
export type J4Form = Record<string, Choice | undefined>

interface J4Tab extends ListTab {
  /** The field's name in requests, and in the to-dos of the home screen. */
  field: string
}

/** `states` are the choices after "全部". */
export const stateTab = (name: string, field: string, states: readonly StateChoice[]): J4Tab => ({
  type: { name, actions: [all, ...states] },
  initial: null,
  field,
  body: ({ id }) => ({ [field]: id }),
})

export const auditTab = stateTab('审核状态', 'billState', [
  { id: '0', name: '未审核' },
  { id: '1', name: '已审核' },
])

const rechecked = { id: '1', name: '已复审' }
const notRechecked = { id: '0', name: '未复审' }
export const recheckTab = stateTab('复审状态', 'reCheckState', [rechecked, notRechecked])
export const recheckTabOpenFirst = stateTab('复审状态', 'reCheckState', [notRechecked, rechecked])

type LookupOptions = Partial<LookupRow<J4Form, Named>> & Pick<LookupRow<J4Form, Named>, 'find'>

/** A filter row for an entry from one of the server's lists. */
export const entryRow = (label: string, field: string, title: string, row: LookupOptions) =>
  lookupRow<J4Form, Named>({ label, field, title, placeholder: '请选择', ...row })

/** Finds the organisations that the user works for: all, stores (0) or centres (1). */
export const shopsOf = (orgFlag?: 0 | 1) => (keyword: string | null, _form: unknown, paging: LookupPaging) =>
  callApi<{ shops?: Named[] }>('j4common.getUserManageShop', {
    data: { ...paging, keyword, orgFlag },
  }).then(({ shops = [] }) => shops)

/** A filter row for one of the organisations that the user works for. */
export const shopRow = (label: string, field: string, title: string, row?: Partial<LookupOptions>) =>
  entryRow(label, field, title, { find: shopsOf(), ...row })

interface HouseRow {
  /** The field of the organisation, which must be chosen first. */
  shop: string
  refusal: string
  title?: string
  /** Selects the warehouses that the server lists; by default the user's own. */
  m?: string
  paged?: boolean
  /** Further fields of the request. */
  more?: object
}

/** A filter row for a warehouse of the organisation that is chosen in another row. */
export const houseRow = (label: string, field: string, { shop, refusal, title, m, paged, more }: HouseRow) =>
  entryRow(label, field, title ?? '仓库检索', {
    refusal: (form) => !form[shop]?.id && refusal,
    find: (keyword, form, paging) =>
      findEntries('shops', userUrl('/houses', String(form[shop]?.id)), {
        ...(paged && { ...paging, paged }),
        ...more,
        m,
        keyword,
      }),
  })

export const goodsRow = entryRow('品项', 'goodsId', '品项检索', { find: findGoods })

/** A filter row for goods that the user's organisation orders. */
export const orderGoodsRow = entryRow('品项', 'goodsId', '品项检索', {
  find: (keyword, _form, paging) =>
    findEntries('goods', userUrl('/goods'), { ...paging, paged: true, m: 'list4ShopOrderBill', keyword }),
})

export const numberRow: Row<J4Form> = {
  kind: 'text',
  label: '系统单号',
  field: 'sysBillCode',
  placeholder: '请输入系统单号',
}

/** A filter row for several entries. Their ids are sent joined by ",". `after` runs after a confirmed choice. */
export function tickRow(
  label: string,
  field: string,
  lookup: Lookup<Choice>,
  shown?: () => boolean,
  after?: (form: J4Form) => unknown,
): ShowRow<J4Form> {
  const ticked = (form: J4Form) => (form[field] ?? []) as Choice[]
  const take = (form: J4Form, entries: Choice[]) => Object.assign(form, { [field]: entries })
  return {
    kind: 'show',
    label,
    field,
    shown,
    text: (form) =>
      ticked(form)
        .map(({ name }) => name)
        .join(',') || '请选择',
    isBlank: (form) => !ticked(form).length,
    canClear: (form) => ticked(form).length > 0,
    clear: (form) => take(form, []),
    async tap(form) {
      take(form, await tickEntries(lookup, ticked(form)))
      after?.(form)
    },
  }
}

/** The filter rows for the approval, shown while the family has it switched on. */
export function approvalRows({ approval }: { approval?: Approval }): Row<J4Form>[] {
  const shown = () => Boolean(approval?.isOn())
  return [
    choiceRow<J4Form>({
      label: '审批处理状态',
      field: 'viewState',
      title: '审批处理状态检索',
      shown,
      choices: () => [
        { id: '0', name: '无需处理' },
        { id: '1', name: '待处理' },
      ],
    }),
    tickRow(
      '当前审批角色',
      'progressRoleId',
      {
        title: '当前审批角色检索',
        // A failed request counts as an empty list.
        find: (keyword, paging) =>
          callApi<{ roles?: Choice[] }>('j4common.getListByRoleApp', { data: { keyword, ...paging } })
            .then(({ roles = [] }) => roles)
            .catch(fallBackTo([])),
      },
      shown,
    ),
    choiceRow<J4Form>({
      label: '审批状态',
      field: 'progress',
      title: '审批状态',
      shown,
      choices: () => [
        { id: '0', name: '未提交' },
        { id: '1', name: '审批中' },
        { id: '-2', name: '已完成' },
        { id: '-3', name: '已拒绝' },
      ],
    }),
  ]
}

/** Finds the warehouses whose bills the user approves. A failed request counts as an empty list. */
const findApprovalHouses = (keyword: string | null, paging: LookupPaging) =>
  callApi<{ shops?: Choice[] }>('j4common.getGoodsByShop', undefined, {
    data: { m: 'getListByApproval', keyword, ...paging },
  })
    .then(({ shops = [] }) => shops)
    .catch(fallBackTo([]))

export const approvalHouseRow = (shown: () => boolean) =>
  tickRow('审批仓库', 'approvalHouseId', { title: '审批仓库检索', find: findApprovalHouses }, shown)

/** For `presetFilters`: in one edition, users first see the recent bills of their own approval warehouses. */
export async function presetApprovalHouses(): Promise<Partial<J4Form> | undefined> {
  const { loginerOrganType, autoAllApprovalHouse, loginerUserName } = store.loginer
  const seesAll = loginerOrganType === '2' && Number(autoAllApprovalHouse) !== 0
  if (!inEdition('ED_GINKGO') || seesAll || loginerUserName === 'admin') return undefined
  return {
    approvalHouseId: await findApprovalHouses(null, { start: 0, size: -1 }),
    businessDateStart: orderFilterStartDate(),
    businessDateEnd: orderFilterEndDate(),
  } as object
}

/** The rows for both dates of a period. A date that makes the period invalid moves the other one. */
export function dateRange(
  { begin, end, rules = usualDates, wholeDays }: Omit<Period, 'label'>,
  after?: () => unknown,
): ShowRow<J4Form>[] {
  const date = (label: string, field: string, other: string, otherFor: (date: string) => string) => {
    const row = dateRow<J4Form>({
      label,
      field,
      type: wholeDays ? 'date' : undefined,
      write: (picked) =>
        wholeDays
          ? `${setDate(picked.getTime())} ${field === begin ? '00:00' : '23:59'}`
          : setDateTime(picked.getTime(), '时分'),
      after(form) {
        const dates = form as Record<string, unknown> as Record<string, string | undefined>
        const [from, to] = [dates[begin], dates[end]]
        if (!from || !to || !rules.holds(from, to)) dates[other] = otherFor(dates[field] ?? '')
        after?.()
      },
    })
    return wholeDays ? { ...row, text: (form: J4Form) => String(row.text?.(form) ?? '').slice(0, 10) } : row
  }
  return [date('起始时间', begin, end, rules.endFor), date('结束时间', end, begin, rules.startFor)]
}

/** Limits the length of a period. Dates are texts to the minute. */
export interface PeriodRules {
  /** Returns the first date of a period that ends at `end`; by default today. */
  startFor(end?: string): string
  endFor(begin: string): string
  holds(begin: string, end: string): boolean
}

const usualDates: PeriodRules = {
  startFor: (end) => orderFilterStartDate(end),
  endFor: (begin) => orderFilterDate(begin),
  holds: orderFilterRangeDate,
}

interface Period {
  /** The heading above both dates. */
  label: string
  /** The fields of both dates. */
  begin: string
  end: string
  /** If set, the period starts without dates, and a confirmed filter sends this value for missing ones. */
  empty?: '' | null
  /** Rules that differ from those of most lists. */
  rules?: PeriodRules
  /** The user chooses days without times. */
  wholeDays?: boolean
}

export const businessPeriod = (label = '业务日期', rules?: PeriodRules): Period => ({
  label,
  rules,
  begin: 'businessDateStart',
  end: 'businessDateEnd',
})

interface J4List {
  tabs: readonly J4Tab[]
  periods: readonly Period[]
  /** The rows below the dates on the filter page. */
  rows: readonly Row<J4Form>[]
  /** Fields that every request contains. */
  always?: object
  /** Fields that 重置 doesn't reset. */
  keeps?: readonly string[]
  /** Fields that filter the bills only until the list is read again. */
  passing?: readonly string[]
  /** Leaves fields without a choice out of the request, instead of sending null. */
  omitsUnchosen?: boolean
  afterBack?: ListFilter<J4Form>['afterBack']
}

/** Returns a choice as requests send it: its id, several ids joined by ",", or null without a choice. */
export function sentValue(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(({ id }: Choice) => id).join(',') || null
  const sent = typeof value === 'object' && value ? (value as Choice).id : value
  // 0 counts as a choice.
  return sent === 0 ? 0 : sent || null
}

/** The fields of a to-do from the home screen, besides the states for the tabs. */
interface TodoPreset {
  viewState?: string
  viewStateName?: string
  selectedProgRoleData?: Choice[]
}

/** Builds request, reset and preset of a list from its tabs and rows. */
export function j4List<Header extends J4Header, Line extends BillLine, Listed extends ListedBill & J4Header>(
  family: J4Family<Header, Line>,
  { tabs, periods, rows, always, keeps = [], passing = [], omitsUnchosen, afterBack }: J4List,
): BillListDefinition<Listed, J4Form> {
  const fields = rows.flatMap((row) =>
    (row.kind === 'text' || row.kind === 'show') && row.field ? [{ field: row.field, row }] : [],
  )

  /** Dates without `start` are empty at first. */
  const dates = periods.flatMap(({ begin, end, empty, rules = usualDates }) => [
    { field: begin, empty, start: empty === undefined ? rules.startFor : undefined },
    { field: end, empty, start: empty === undefined ? orderFilterEndDate : undefined },
  ])
  const defaultDates = (): Record<string, string> =>
    Object.fromEntries(dates.flatMap(({ field, start }) => (start ? [[field, start()]] : [])))

  return {
    family,
    tabs,
    paged: true,
    fixed: { length: PAGE },
    find: (body) => family.requests.list<Listed>(body),
    unfiltered: () => ({ ...always, ...defaultDates() }),
    isAudited: ({ billState }) => billState === 1,

    applyPreset(preset, { choices, confirm }) {
      for (const [index, { type, field }] of tabs.entries()) {
        const asked = preset[field]
        const isKnown = typeof type === 'object' && type.actions.some(({ id }) => id === asked)
        choices[index] = isKnown ? (asked as string | null) : null
      }
      const { viewState, viewStateName, selectedProgRoleData } = preset as TodoPreset
      if (viewState === undefined || !fields.some(({ field }) => field === 'viewState')) return
      confirm({
        ...defaultDates(),
        viewState: { id: viewState, name: viewStateName },
        progressRoleId: selectedProgRoleData as object,
        progress: all,
      })
    },

    filter: {
      afterBack,
      rows: [
        ...periods.flatMap((period): Row<J4Form>[] => [
          { kind: 'show', label: period.label },
          ...dateRange(period),
        ]),
        ...rows,
      ],
      reset(form) {
        const start = {
          ...Object.fromEntries(dates.map(({ field }) => [field, undefined])),
          ...defaultDates(),
          ...Object.fromEntries(
            fields.map(({ field, row }) => [field, row.kind === 'text' ? '' : row.start]),
          ),
        }
        const isKept = (field: string) => keeps.includes(field) && form[field]
        return Object.fromEntries(
          Object.entries(start).filter(([field]) => !isKept(field)),
        ) as Partial<J4Form>
      },
      body(form, isAgain) {
        const sent = (field: string, value: unknown) => (field in form ? [[field, value]] : [])
        return {
          ...always,
          ...Object.fromEntries([
            ...dates.flatMap(({ field, empty }) => sent(field, form[field] || empty)),
            ...fields.flatMap(({ field }) => {
              const isOmitted =
                (omitsUnchosen && form[field] === undefined) || (isAgain && passing.includes(field))
              return isOmitted ? [] : sent(field, sentValue(form[field]))
            }),
          ]),
        }
      },
    },
  }
}

interface BatchAudit<Listed> extends Partial<Pick<BatchAction<ListedBill>, 'text' | 'type'>> {
  /** The operation's name on the server; "batchCheck" by default. */
  m?: string
  right?: BillFunction
  /** The question before the audit. None is asked without a text: the user has agreed already. */
  question?: string | ((ids: string[]) => Promise<string | undefined>)
  /** Further fields of the query. */
  query?: object
  /** Returns whether a ticked bill is audited. */
  among?: (bill: Listed) => boolean
  /** Shown when no ticked bill can be audited. If given, it also appears without any tick; most lists say nothing then. */
  missing?: string
  /** `before` runs before the question, `agreed` after it. */
  before?: (ids: string[]) => unknown
  agreed?: (ids: string[]) => unknown
  /** Reads the list again after a refusal; otherwise the ticks stay. After a lost answer, it is always read again. */
  reloadsRefused?: boolean
  /** Shows the server's message; by default in a toast. */
  tell?: (message: string) => unknown
}

/** The batch action that audits the ticked bills, or checks them again. */
export const auditTicked = <Listed extends ListedBill>(
  { requests }: { requests: Pick<J4Family<J4Header, BillLine>['requests'], 'batch'> },
  {
    text = '批量审核',
    type,
    m = 'batchCheck',
    right = 'check',
    question = '确定要审核所选单据?',
    query,
    among = () => true,
    missing,
    before,
    agreed,
    reloadsRefused,
    tell = (message) => $qyToast.success(message),
  }: BatchAudit<Listed> = {},
): BatchAction<Listed> => ({
  text,
  type,
  right,
  async run({ ticked, lookAgain, endSelecting, reload }) {
    const chosen = ticked()
    const ids = chosen.filter(among).map(({ id }) => id)
    if (!ids.length) return (missing || chosen.length) && $qyToast.fail(missing ?? '请选择未审核单据！')
    await before?.(ids)
    const message = typeof question === 'string' ? question : await question(ids)
    if (message) await showConfirm({ message })
    await agreed?.(ids)
    await lookAgain()
    const answer = await requests.batch(m, ids, query).catch((failure: unknown) => {
      if (reloadsRefused || isLost(failure)) void runAction(reload)
      throw failure
    })
    endSelecting()
    await reload()
    await tell(answer.message ?? '')
  },
})

import { setDateTime } from '@/core/pure/dates'
import { orderFilterDate, orderFilterRangeDate, orderFilterStartDate } from '@/core/state/listDates'
import { $qySysAuth } from '@/core/state/auth'
import { $qyApi } from '@/server'
import { all, choiceRow } from '../bill-list/filterRows'
import type { ListTab } from '../bill-list/useBillList'
import type { Named } from '../family'
import type { Choice } from '../popups/choices'
import { tickEntries, type Lookup } from '../popups/lookUp'
import { dateRow, lookupRow, type LookupRow, type Row, type ShowRow } from '../rows/rows'

// What the lists of the `j4` bills have in common.

export const auditTab: ListTab = {
  type: { name: '审核状态', actions: [all, { id: '0', name: '未审核' }, { id: '1', name: '已审核' }] },
  initial: null,
  body: ({ id }) => ({ billState: id }),
}

export const recheckTab: ListTab = {
  type: { name: '复审状态', actions: [all, { id: '1', name: '已复审' }, { id: '0', name: '未复审' }] },
  initial: null,
  body: ({ id }) => ({ reCheckState: id }),
}

/** Begin and end of a period. A date that leaves no valid one moves the other. */
export function dateRange<Form extends object>(
  begin: keyof Form & string,
  end: keyof Form & string,
): ShowRow<Form>[] {
  const date = (
    label: string,
    field: keyof Form & string,
    other: string,
    otherFor: (date: string) => string,
  ) =>
    dateRow<Form>({
      label,
      field,
      write: (picked) => setDateTime(picked.getTime(), '时分'),
      after(form) {
        const dates = form as Record<string, string | undefined>
        const [from, to] = [dates[begin], dates[end]]
        if (!from || !to || !orderFilterRangeDate(from, to)) dates[other] = otherFor(dates[field] ?? '')
      },
    })
  return [
    date('起始时间', begin, end, (from) => orderFilterDate(from)),
    date('结束时间', end, begin, (to) => orderFilterStartDate(to)),
  ]
}

/** One of the organisations that the user works for. */
export const shopRow = <Form extends object>(
  label: string,
  field: LookupRow<Form, Named>['field'],
  title: string,
) =>
  lookupRow<Form, Named>({
    label,
    field,
    title,
    placeholder: '请选择',
    paged: true,
    find: (keyword, _form, paging) =>
      $qyApi<{ shops?: Named[] }>('j4common.getUserManageShop')({ data: { ...paging, keyword } }).then(
        ({ shops = [] }) => shops,
      ),
  })

interface Role {
  id: string
  name: string
}

/** A filter by the state of the approval. */
export interface ApprovalFilter {
  viewState?: Choice
  roles?: Role[]
  progress?: Choice
}

const roleLookup: Lookup<Role> = {
  title: '当前审批角色检索',
  paged: true,
  // Roles that can't be read are none.
  find: (keyword, paging) =>
    $qyApi<{ roles?: Role[] }>('j4common.getListByRoleApp')({ data: { keyword, ...paging } })
      .then(({ roles = [] }) => roles)
      .catch(() => []),
}

/** The roles whose turn it is to approve. */
const roleRow: ShowRow<ApprovalFilter> = {
  kind: 'show',
  label: '当前审批角色',
  text: ({ roles }) => roles?.map(({ name }) => name).join(',') || '请选择',
  isBlank: ({ roles }) => !roles?.length,
  canClear: ({ roles }) => Boolean(roles?.length),
  clear: (form) => (form.roles = []),
  tap: async (form) => (form.roles = await tickEntries(roleLookup, form.roles)),
}

/** The rows of `ApprovalFilter`, for families whose approval is switched on by `permission`. */
export function approvalRows<Form extends ApprovalFilter>(permission: string): Row<Form>[] {
  const shown = () => $qySysAuth(permission)
  return [
    choiceRow<ApprovalFilter>({
      label: '审批处理状态',
      field: 'viewState',
      title: '审批处理状态检索',
      shown,
      choices: () => [
        { id: '0', name: '无需处理' },
        { id: '1', name: '待处理' },
      ],
    }),
    { ...roleRow, shown },
    choiceRow<ApprovalFilter>({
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

export const idOf = (choice?: Choice): unknown => choice?.id || null

export const approvalBody = ({ viewState, roles = [], progress }: ApprovalFilter) => ({
  viewState: idOf(viewState),
  progressRoleId: roles.map(({ id }) => id).join(',') || null,
  progress: idOf(progress),
})

/** What a to-do of the home screen asks the list for. */
export interface TodoPreset {
  initFilter?: boolean
  billState?: string | null
  viewState?: string
  viewStateName?: string
  selectedProgRoleData?: { id: string; name: string }[]
}

export const approvalOf = ({
  viewState,
  viewStateName,
  selectedProgRoleData,
}: TodoPreset): ApprovalFilter => ({
  viewState: viewState === undefined ? undefined : { id: viewState, name: viewStateName },
  roles: selectedProgRoleData,
})

import type { BillResource } from '../bill'
import { isAudited } from '../billStates'
import { billsOf } from '../billStore'
import { dayOf, daysAgo, now } from '../clock'
import { billResources } from '../families'
import { roles } from '../data/people'
import { taxRates, version } from '../data/terms'
import { permissionMapOf } from '../permissions'
import type { Call, Route } from '../route'
import type { Bill } from '../types'

const user = '/accounts/:shop/users/:user'

/** Returns a to-do for each family with waiting bills. */
function todos(
  { world, server }: Call,
  waits: (bill: Bill, resource: BillResource) => boolean,
  groupName?: string,
) {
  return billResources.flatMap((resource) => {
    if (resource.server !== server || !resource.todo) return []
    const { group, code, name } = resource.todo
    const num = billsOf(world, resource).filter((bill) => waits(bill, resource)).length
    return num > 0 ? [{ fname: groupName ?? group, fsort: 1, name, num, code }] : []
  })
}

const openTodos = (call: Call) => todos(call, (bill, resource) => !isAudited(resource, bill))
const approvalTodos = (call: Call) => todos(call, (bill) => bill.viewState === '1', '审批中待办')

const defaultShortcuts = ['shopOrderBill', 'shopStockInBill', 'shopCheckBill', 'breakBill']

const shortcutMap = ({ world, account }: Call) => ({
  functionMapData: [
    Object.fromEntries((world.shortcuts[account.id] ?? defaultShortcuts).map((code) => [code, []])),
  ],
})

function saveShortcuts(call: Call) {
  const { world, account, query } = call
  world.shortcuts[account.id] = (query.shortcuts ?? '').split(',').filter(Boolean)
  return { ...shortcutMap(call), message: '保存成功' }
}

/** The default date range of lists. */
function period() {
  return { businessDateStart: dayOf(daysAgo(30)), businessDateEnd: dayOf(now()) }
}

export const routes: Route[] = [
  {
    path: `${user}/function`,
    answer: ({ world, account }) => ({ functionMapData: [permissionMapOf(world, account)] }),
  },
  { path: `${user}/function/shortcuts`, answer: shortcutMap },
  { path: `${user}/function/saveShortcuts`, answer: saveShortcuts },
  {
    path: `${user}/systemParams`,
    answer: ({ world }) => ({ systemParams: [{ ...period(), ...world.systemParams }] }),
  },
  { path: `${user}/systemParams/taxes`, answer: () => ({ taxes: taxRates }) },
  { path: `${user}/systemParams/version`, answer: () => ({ systemParams: [version] }) },
  { path: `${user}/todotypes`, m: 'setMoveStateForMoveApply', answer: () => ({}) },
  { path: `${user}/todotypes`, m: 'getList', answer: openTodos },
  { path: `${user}/todotypes`, m: 'getApprovalList', answer: approvalTodos },
  {
    path: `${user}/role`,
    m: 'getRoleByUser',
    answer: ({ account }) => ({ roles: roles.filter(({ id }) => account.roleIds.includes(id)) }),
  },
]

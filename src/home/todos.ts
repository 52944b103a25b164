import { billFamilies, type BillFamilyName } from '@/core/pure/billFamilies'

export interface Role {
  id: string
  name: string
}

/** The list filter of an approval to-do. */
interface ApprovalFilter {
  viewState: '1'
  viewStateName: '待处理'
  progress: null
  progressRoleId?: string
  progressRole?: string
  selectedProgRoleData?: Role[]
}

/** The fields that decide which list opens, and with which filter. */
interface Opening {
  /** The code of the list with the bills. */
  code: string
  filterParm?: ApprovalFilter
  moreTypes?: BacklogEntry[]
  /** The kind of transfer applications. These two may be missing in approval to-dos. */
  savenum?: number | string | null
  billState?: number | string | null
}

/** Waiting transfer applications of one kind. */
export interface BacklogEntry extends Opening {
  sname: string
  num: number
}

/** Waiting bills of one kind. The entry for transfer applications also has a backlog, in `moreTypes`. */
export interface TodoEntry extends Opening {
  /** The group's name; `fsort` is its sort key. */
  fname: string
  fsort: number
  name: string
  num: number
}

export interface TodoGroup {
  name: string
  count: number
  todos: TodoEntry[]
  fsort: number
}

const approvalGroup = '审批中待办'
const transfers = 'moveOrder'

export const countTodos = (entries: readonly { num: number }[]) =>
  entries.reduce((sum, { num }) => sum + num, 0)

/** Adds a filter to approval to-dos that shows only what waits for the user's roles. */
export function withApprovalFilter(entries: readonly TodoEntry[], roles: readonly Role[]): TodoEntry[] {
  const ofRoles = roles.length > 0 && {
    progressRoleId: roles.map(({ id }) => id).join(','),
    progressRole: roles.map(({ name }) => name).join(','),
    selectedProgRoleData: [...roles],
  }
  return entries.map((entry) => ({
    ...entry,
    filterParm: { viewState: '1', viewStateName: '待处理', progress: null, ...ofRoles },
  }))
}

/**
 * Adds the backlog to the first entry for transfer applications, which is the general one. An approval to-do
 * with the same code keeps its own count.
 */
export function withBacklog(entries: readonly TodoEntry[], backlog: BacklogEntry[]): TodoEntry[] {
  const index = entries.findIndex(({ code }) => code === transfers)
  return entries.map((entry, at) => {
    if (at !== index) return entry
    return { ...entry, moreTypes: backlog, num: backlog.length > 0 ? countTodos(backlog) : entry.num }
  })
}

/** Groups to-dos by area: highest sort key first, approvals last, entries in reverse server order. */
export function groupTodos(entries: readonly TodoEntry[]): TodoGroup[] {
  const groups = new Map<string, TodoGroup>()
  for (const entry of [...entries].reverse()) {
    const { fname: name, fsort, num } = entry
    const group = groups.get(name) ?? { name, count: 0, todos: [], fsort: 0 }
    groups.set(name, group)
    group.todos.push(entry)
    group.count += num
    group.fsort = name === approvalGroup ? -1 : group.fsort || fsort || 0
  }
  return [...groups.values()].sort((a, b) => b.fsort - a.fsort)
}

const otherLists: Record<string, BillFamilyName> = { stockOrderBill: 'stockOrder', directInBill: 'sendOrder' }

const isList = (code: string): code is BillFamilyName => code in billFamilies

/** Returns the list that a to-do opens and its preset filter; undefined if the app has no such list. */
export function listOfTodo({ code, filterParm, moreTypes, savenum, billState }: Opening) {
  const name = otherLists[code] ?? code
  if (!isList(name)) return undefined

  const preset: Record<string, unknown> = { initFilter: true, billState: '0', ...filterParm }
  if (code === transfers) {
    preset.billState = null
    if (!moreTypes && savenum != null) preset.moveState = String(savenum)
    if (!moreTypes && billState != null) preset.billState = String(billState)
  }
  return { name, preset }
}

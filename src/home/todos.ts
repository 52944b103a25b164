import { billFamilies, type BillFamilyName } from '@/core/pure/billFamilies'

export interface Role {
  id: string
  name: string
}

/** What an approval to-do's list is filtered by. */
interface ApprovalFilter {
  viewState: '1'
  viewStateName: '待处理'
  progress: null
  progressRoleId?: string
  progressRole?: string
  selectedProgRoleData?: Role[]
}

/** What opening a list takes of an entry. */
interface Opening {
  /** Names the list that holds the bills. */
  code: string
  filterParm?: ApprovalFilter
  moreTypes?: BacklogEntry[]
  /** Which transfer applications are meant; an approval to-do may lack them. */
  savenum?: number | string | null
  billState?: number | string | null
}

/** Transfer applications that wait, by what they wait for. */
export interface BacklogEntry extends Opening {
  sname: string
  num: number
}

/** Bills of one kind that wait for the user; the one for transfer applications holds their backlog. */
export interface TodoEntry extends Opening {
  /** The group's name and its sort key. */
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

/** Gives approval to-dos the filter that leads to what waits for this user's roles. */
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

/** The backlog belongs to the general entry: an approval to-do of the same code keeps its own count. */
export function withBacklog(entries: readonly TodoEntry[], backlog: BacklogEntry[]): TodoEntry[] {
  const index = entries.findIndex(({ code }) => code === transfers)
  return entries.map((entry, at) => {
    if (at !== index) return entry
    return { ...entry, moreTypes: backlog, num: backlog.length > 0 ? countTodos(backlog) : entry.num }
  })
}

/** Groups by name, highest sort key first and approvals last; the server's order is reversed. */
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

/** The list that a to-do opens, and what the list is filtered by; undefined when the app has no such list. */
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

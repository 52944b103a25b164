import { expect, it } from 'vitest'
import { groupTodos, listOfTodo, withApprovalFilter, withBacklog, type TodoEntry } from './todos'

const todo = (fname: string, name: string, num: number, rest: Partial<TodoEntry> = {}): TodoEntry => ({
  fname,
  fsort: 1,
  name,
  num,
  code: 'stockInBill',
  ...rest,
})

it('groups by area: highest sort key first, approvals last, entries in reverse order', () => {
  const groups = groupTodos([
    todo('审批中待办', 'a', 100, { fsort: 9 }),
    todo('库存管理', 'b', 3, { fsort: 0 }),
    todo('连锁配送', 'c', 2, { fsort: 5 }),
    todo('库存管理', 'd', 4, { fsort: 7 }),
  ])
  expect(groups.map(({ name, count, todos }) => [name, count, todos.map((entry) => entry.name)])).toEqual([
    ['库存管理', 7, ['d', 'b']],
    ['连锁配送', 2, ['c']],
    ['审批中待办', 100, ['a']],
  ])
})

const [waiting, refused] = [
  { sname: '待处理', num: 2, code: 'moveOrder', savenum: 0, billState: 1 },
  { sname: '已拒绝', num: 3, code: 'moveOrder', savenum: 2, billState: 0 },
]

it('counts transfer applications by their backlog, unless the backlog is empty', () => {
  const entries = [todo('a', 'b', 1), todo('a', 'c', 7, { code: 'moveOrder' })]
  expect(withBacklog(entries, [waiting, refused])[1]).toMatchObject({ num: 5, moreTypes: [waiting, refused] })
  expect(withBacklog(entries, [])[1]).toMatchObject({ num: 7, moreTypes: [] })
})

const roles = [
  { id: 'r1', name: '店长' },
  { id: 'r2', name: '财务' },
]
const approval = { initFilter: true, viewState: '1', viewStateName: '待处理', progress: null }
const ofRoles = { progressRoleId: 'r1,r2', progressRole: '店长,财务', selectedProgRoleData: roles }

it.each([
  [todo('a', 'b', 1), 'stockInBill', { initFilter: true, billState: '0' }],
  [todo('a', 'b', 1, { code: 'stockOrderBill' }), 'stockOrder', { initFilter: true, billState: '0' }],
  [todo('a', 'b', 1, { code: 'directInBill' }), 'sendOrder', { initFilter: true, billState: '0' }],
  [
    todo('a', 'b', 1, { code: 'moveOrder', moreTypes: [waiting] }),
    'moveOrder',
    { initFilter: true, billState: null },
  ],
  [refused, 'moveOrder', { initFilter: true, billState: '0', moveState: '2' }],
  [
    withApprovalFilter([todo('a', 'b', 1)], roles)[0],
    'stockInBill',
    { ...approval, ...ofRoles, billState: '0' },
  ],
  // A missing state must not become the filter "undefined".
  [
    withApprovalFilter([todo('a', 'b', 1, { code: 'moveOrder' })], [])[0],
    'moveOrder',
    { ...approval, billState: null },
  ],
])('opens the list of %o', (entry, name, preset) => {
  expect(entry && listOfTodo(entry)).toEqual({ name, preset })
})

it('opens nothing if the app has no such list', () => {
  expect(listOfTodo(todo('a', 'b', 1, { code: 'newBill' }))).toBeUndefined()
})

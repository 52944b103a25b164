import { beforeEach, expect, it, vi } from 'vitest'
import { router, takeListPreset } from '@/core/router'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { $qyHttp, type RequestOptions } from '@/server'
import { useTodos } from './useTodos'

const todo = { fname: '库存管理', fsort: 1, name: '采购入库单', num: 60, code: 'stockInBill' }
const approval = { ...todo, fname: '审批中待办', num: 50 }
const roles = [{ id: 'r1', name: '店长' }]

/** The server's responses by "m"; an Error makes the call fail. */
let answers: Record<string, unknown>

const answer = async ({ data, query }: RequestOptions): Promise<never> => {
  const { m } = (query ?? data) as { m: string }
  const given = answers[m]
  return given instanceof Error ? Promise.reject({ message: given.message }) : (given as never)
}

let signIns = 0

beforeEach(() => {
  store.SET_LOGINER({ loginFlag: `token ${++signIns}` })
  answers = {
    getList: [todo],
    getApprovalList: [approval],
    backlogCountForMoveApply: {},
    getRoleByUser: { roles },
  }
  vi.spyOn($qyHttp, 'requestPost').mockImplementation(answer)
  vi.spyOn($qyHttp, 'requestGet').mockImplementation(answer)
  vi.spyOn($qyNative, 'jpushSetBadge').mockReturnValue()
})

const namesOf = ({ todoManageData }: ReturnType<typeof useTodos>) => todoManageData.map(({ fname }) => fname)

it('shows general and approval to-dos together, and their number on the app icon', async () => {
  const todos = useTodos()
  await todos.getTodoTypes()
  await todos.getTodoTypes()
  expect(namesOf(todos)).toEqual(['库存管理', '审批中待办'])
  expect(todos.todoSum).toBe(110)
  expect($qyNative.jpushSetBadge).toHaveBeenLastCalledWith(99)
})

it('adds up numbers that arrive as text', async () => {
  answers.getList = [
    { ...todo, num: '2.00' },
    { ...todo, code: 'moveOrder' },
  ]
  answers.getApprovalList = [{ ...approval, num: '3' }]
  answers.backlogCountForMoveApply = [{ sname: '待处理', num: '4.0', code: 'moveOrder' }]
  const todos = useTodos()
  await todos.getTodoTypes()
  expect(todos.todoSum).toBe(9)
})

it('shows to-dos without names', async () => {
  answers.getList = [{ ...todo, fname: null, name: null }]
  const todos = useTodos()
  await todos.getTodoTypes()
  expect(todos.todoManageData[0]).toMatchObject({ fname: '', name: '', num: 60 })
})

it.each([
  [{ getList: new Error() }, ['审批中待办']],
  [{ getList: {} }, ['审批中待办']],
  [{ backlogCountForMoveApply: new Error() }, ['审批中待办']],
  [{ getApprovalList: new Error() }, ['库存管理']],
  [{ getRoleByUser: new Error() }, ['库存管理', '审批中待办']],
  [{ setMoveStateForMoveApply: new Error() }, []],
])('keeps what it can when a part fails: %o', async (failure, shown) => {
  Object.assign(answers, failure)
  const todos = useTodos()
  expect(todos.isAwaited).toBe(true)
  await todos.getTodoTypes().catch(() => {})
  expect(namesOf(todos)).toEqual(shown)
  expect(todos.isAwaited).toBe(false)
})

it('shows nothing to a user who has signed out', async () => {
  const todos = useTodos()
  const loading = todos.getTodoTypes()
  store.CLEAR_LOGINER()
  await loading
  expect(todos.todoManageData).toEqual([])
  expect($qyNative.jpushSetBadge).not.toHaveBeenCalled()
})

it('shows the to-dos of the last visit while loading, but not to the next user', async () => {
  await useTodos().getTodoTypes()
  const again = useTodos()
  const shown = namesOf(again)
  answers.getApprovalList = []
  const loading = again.getTodoTypes()
  await vi.waitFor(() => expect($qyHttp.requestGet).toHaveBeenCalledTimes(2))
  expect([shown, again.isAwaited]).toEqual([['库存管理', '审批中待办'], false])
  await loading
  expect(namesOf(again)).toEqual(['库存管理'])

  store.SET_LOGINER({ loginFlag: 'another' })
  expect(useTodos()).toMatchObject({ todoManageData: [], isAwaited: true })
})

it('passes the filter of an approval to-do to the list', async () => {
  const push = vi.spyOn(router, 'push').mockResolvedValue()
  const todos = useTodos()
  await todos.getTodoTypes()
  const [, entry = approval] = todos.todoManageData
  await todos.todoBillClickHandler(entry)
  expect(push).toHaveBeenCalledWith({ name: 'stockInBill' })
  expect(takeListPreset('stockInBill')).toMatchObject({
    initFilter: true,
    billState: '0',
    viewState: '1',
    progressRoleId: 'r1',
  })
})

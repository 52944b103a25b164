import { computed, reactive, ref } from 'vue'
import { readNumber } from '@/core/pure/numbers'
import { asList, withoutNulls } from '@/core/pure/records'
import { openList } from '@/core/router'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { $qyHttp, userUrl } from '@/server'
import { $qyToast, fallBackTo } from '@/ui/messages'
import {
  countTodos,
  listOfTodo,
  withApprovalFilter,
  withBacklog,
  type BacklogEntry,
  type Role,
  type TodoEntry,
} from './todos'

const post = <Answer>(m: string, autoErrorMsg = false) =>
  $qyHttp.requestPost<Answer>({ url: userUrl('/todotypes'), query: { m }, loading: false, autoErrorMsg })

const nameless = { fname: '', name: '', sname: '' }
/** Some servers send numbers as text, which can't be added up, and null as a name. */
const readEntries = <Entry extends { num: number }>(answer: Entry[]): Entry[] =>
  Array.isArray(answer)
    ? answer.map((entry) => ({ ...nameless, ...withoutNulls(entry), num: readNumber(entry.num) }))
    : answer

const getTodosList = () => post<TodoEntry[]>('getList').then(readEntries)
const backlogCountForMoveApply = () => post<BacklogEntry[]>('backlogCountForMoveApply').then(readEntries)
const getApprovalTodosList = () =>
  post<TodoEntry[]>('getApprovalList').then(readEntries).catch(fallBackTo(undefined))

const getListByRoleApp = () =>
  $qyHttp
    .requestGet<{ roles?: Role[] }>({
      url: userUrl('/role'),
      data: { m: 'getRoleByUser', selAll: 'on' },
      loading: false,
      autoErrorMsg: false,
    })
    .then(({ roles = [] }) => roles)
    .catch(fallBackTo([]))

/** The to-dos that the home screen last showed, and the sign-in that they belong to. */
let last: { loginFlag: string; entries: TodoEntry[] } | undefined

/** The bills that wait for the user, counted by kind. */
export function useTodos() {
  const known = last?.loginFlag === store.loginer.loginFlag ? last.entries : undefined
  const todoManageData = ref<TodoEntry[]>(known ?? [])
  const todoSum = computed(() => countTodos(todoManageData.value))
  const isAwaited = ref(!known)

  function show(entries: TodoEntry[]): void {
    // The user may have signed out before the response arrived.
    if (!store.loginer.loginFlag) return
    todoManageData.value = entries
    last = { loginFlag: store.loginer.loginFlag, entries }
    $qyNative.jpushSetBadge(Math.min(todoSum.value, 99))
  }

  /** Ends the waiting state after a failure too, since nothing more will arrive. */
  const getTodoTypes = () => load(true).finally(() => (isAwaited.value = false))

  async function load(tellsFailure: boolean): Promise<void> {
    await post('setMoveStateForMoveApply', tellsFailure)

    // Shows the approvals as soon as they are loaded, unless to-dos of the last visit are on the screen. If
    // the other requests fail, the approvals stay.
    const approvals = Promise.all([getApprovalTodosList(), getListByRoleApp()]).then(([answer, roles]) => {
      const entries = withApprovalFilter(asList(answer), roles)
      if (answer && !todoManageData.value.length) show(entries)
      return answer && entries
    })
    const general = Promise.all([getTodosList(), backlogCountForMoveApply()]).catch(fallBackTo(undefined))

    const [approvalTodos, answers] = await Promise.all([approvals, general])
    if (answers && Array.isArray(answers[0])) {
      const [todos, backlog] = answers
      show([...withBacklog(todos, asList(backlog)), ...(approvalTodos ?? [])])
    } else if (approvalTodos) show(approvalTodos)
  }

  async function todoBillClickHandler(entry: TodoEntry | BacklogEntry): Promise<void> {
    const list = listOfTodo(entry)
    if (!list) return $qyToast.top('此功能尚未开放')
    await openList(list.name, list.preset)
  }

  return reactive({
    todoManageData,
    todoSum,
    /**
     * Whether the first to-dos are still loading: their place stays reserved, so that
     * nothing moves when they appear.
     */
    isAwaited,
    getTodoTypes,
    /** Runs in the background, so failures show no message. */
    renew: () => load(false),
    todoBillClickHandler,
  })
}

export type HomeTodos = ReturnType<typeof useTodos>

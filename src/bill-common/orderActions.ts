import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { confirmDeletion, showConfirm } from '@/ui/messages/dialog'
import { Stopped } from '@/ui/messages/stop'
import { $qyToast } from '@/ui/messages/toast'

export {
  addEditItem,
  delEditItem,
  detailFilter,
  editItem,
  replaceItem,
  storeFilter,
} from '@/core/pure/lineMarks'

type Selection = readonly unknown[]

/** Shows why an action is refused, and ends it. */
function endWith(message: string): Promise<never> {
  void $qyToast.fail(message)
  return Promise.reject(new Stopped())
}

const ask = (message: string) => () => showConfirm({ message })

async function askForSelection(list: Selection = [], verb = ''): Promise<{ data: Selection }> {
  if (list.length === 0) return endWith(`请选择要${verb}的单据`)
  await showConfirm({ message: `确定要${verb}所选单据？` })
  return { data: list }
}

const orderFrontFuncs = {
  add: ask('确定生成单据吗？'),
  save: ask('确定要保存该单据吗？'),
  submit: ask('确定要提交该单据吗？'),
  check: ask('确定要审核该单据吗？'),
  returned: ask('确定要退回该单据吗？'),
  uncheck: ask('确定要反审该单据吗？'),
  del: () => confirmDeletion('确定要删除该单据吗？'),
  copy: ask('确定要复制该单据吗？'),
  reCheck: ask('确定要复审该单据吗？'),
  unReCheck: ask('确定要取消复审该单据吗？'),
  sorting: ask('确定要分拣该单据吗？'),
  sendEdi: ask('确定要将该单据发送到EDI吗？'),
  checkMulity: (list?: Selection) => askForSelection(list, '审核'),
  sortingMulity: async (list: Selection = []) => (list.length === 0 ? endWith('请选择要分拣的单据') : list),
  actionMulity: askForSelection,
}

type FrontType = keyof typeof orderFrontFuncs

/** Asks before an action on a cloud bill, or on the selected ones. "取消" ends the action without a message. */
export function orderFrontFunc<Type extends FrontType>(
  type: Type,
  list?: Selection,
  verb?: string,
): ReturnType<(typeof orderFrontFuncs)[Type]>
export function orderFrontFunc(type: FrontType, list?: Selection, verb?: string): unknown {
  const front: ((list?: Selection, verb?: string) => unknown) | undefined = orderFrontFuncs[type]
  if (front) return front(list, verb)
  console.warn('没有找到指定类型的订单列表前置函数, 请检查type值是否传输正确')
  return false
}

interface DeletionAnswer {
  successCount?: unknown
  failCount?: unknown
  failMsg?: string
  successCnt?: unknown
  failure_num?: unknown
}

const say = (message: string) => () => $qyToast.success(message)
const deletionCounts = (succeeded: unknown, failed: unknown) => `删除成功${succeeded}条,删除失败${failed}条！`

const orderSuccessFuncs = {
  add: say('生成单据成功'),
  save: say('保存成功'),
  submit: say('提交成功'),
  check: say('审核成功'),
  returned: say('退回成功'),
  uncheck: say('反审成功'),
  copy: say('复制成功'),
  reCheck: say('复审成功'),
  unReCheck: say('取消复审成功'),
  sorting: say('分拣成功'),
  importMulity: say('导入成功'),
  sendEdi: say('发单成功'),
  actionMulity: (_answer: unknown, verb = '') => $qyToast.success(`${verb}成功`),
  deleteMulity: ({ successCount, failCount, failMsg }: DeletionAnswer) =>
    failMsg ? endWith(failMsg) : $qyToast.success(deletionCounts(successCount, failCount)),
  deleteMulityType2: ({ successCnt, failure_num }: DeletionAnswer) => {
    const show = readNumber(successCnt) === 0 ? $qyToast.fail : $qyToast.success
    return show(deletionCounts(successCnt, failure_num))
  },
}

/** Shows the success of an action. Returns the server's answer once the toast has ended. */
export const orderSuccess =
  (type: keyof typeof orderSuccessFuncs, verb?: string) =>
  <Answer>(answer: Answer): Promise<Answer> => {
    const success: ((answer: DeletionAnswer, verb?: string) => Promise<void>) | undefined =
      orderSuccessFuncs[type]
    if (success) return success(answer as DeletionAnswer, verb).then(() => answer)
    console.warn('没有找到指定类型的订单列表成功回调函数, 请检查type值是否传输正确')
    return false as never
  }

interface SelectableRow {
  checked?: boolean
}

export function orderListIsSelectAll(getList: () => readonly SelectableRow[]): boolean {
  const rows = getList()
  return rows.length > 0 && rows.every((row) => row.checked)
}

export function orderListOnSelectAll<Row extends SelectableRow>(
  list: readonly Row[],
  accepts: (row: Row) => boolean,
  value: boolean,
): void {
  for (const row of list) if (accepts(row)) row.checked = value
}

export function checkAmountRange<Value extends number | string>(value: Value): Value | number {
  return readNumber(value) > store.maxAmount ? store.maxAmount : value
}

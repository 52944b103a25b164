import {
  ask,
  askTo,
  audit,
  copy,
  leave,
  needLines,
  refuseFor,
  reload,
  runSteps,
  say,
  sayAnswer,
  saveChanges,
  send,
  tell,
  type ActionRow,
  type Refusal,
  type Step,
} from '@/bill-common/actions'
import { isAt, isCheckedOnce, isRechecked, isWeighingAtRest } from '@/bill-common/cloudBill'
import { chooseOne } from '@/bill-common/popups/choices'
import { $qyApi } from '@/server'
import type { TransferBill, TransferHeader } from './family'

/** What the header needs before lines are picked. */
export const headerReasons = (dateToast: Refusal<TransferHeader>['toast']): Refusal<TransferHeader>[] => [
  { applies: ({ businessDate }) => !businessDate, message: '请先选择业务日期!', toast: dateToast },
  { applies: ({ rdcDTO }) => !rdcDTO?.id, message: '请先选择配送中心!' },
  { applies: ({ outStore }) => !outStore?.id, message: '请先选择出库仓库!' },
  { applies: ({ inStore }) => !inStore?.id, message: '请先选择入库仓库!' },
  { applies: ({ outStore, inStore }) => outStore?.id === inStore?.id, message: '出入库仓库不能相同!' },
]

const isUnsent = isAt('unSubmit', 'returned')

const remove: Step<TransferBill>[] = [
  send((id, data) => $qyApi('centerInside4cld.deleteOrder', id)({ data })),
  say('删除成功'),
  leave,
]
const linesOrDelete = needLines<TransferBill>(ask('当前单据没有明细,是否要删除该单据吗?'), ...remove)
const save = saveChanges<TransferBill>(
  (id, data) => $qyApi('centerInside4cld.saveOrder', id)({ data }),
  isUnsent,
)

/** What "OK" does when a changed bill is left. */
export const saveAndLeave: Step<TransferBill>[] = [linesOrDelete, save, leave]

const copyBill: Step<TransferBill>[] = [
  askTo('copy'),
  linesOrDelete,
  copy((id, data) => $qyApi('centerInside4cld.copyOrder', id)({ data })),
  tell('copy'),
]

const offerMore: Step<TransferBill> = async (bill) => {
  const { steps } = await chooseOne([{ id: 0, name: '复制单据', steps: copyBill }])
  await runSteps(bill, steps)
}

const rows: ActionRow<TransferBill>[] = [
  {
    text: '删除',
    type: 'danger',
    right: 'del',
    shown: isUnsent,
    steps: [ask('确定要删除该单据吗?'), ...remove],
  },
  {
    text: '退回',
    type: 'danger',
    right: 'drawback',
    shown: isAt('unCheck'),
    steps: [
      askTo('returned'),
      send((id) => $qyApi('centerInside4cld.returnOrder', id)),
      reload,
      tell('returned'),
    ],
  },
  {
    text: '反审',
    type: 'danger',
    right: 'unCheck',
    shown: isCheckedOnce,
    steps: [
      askTo('uncheck'),
      send((id, data) => $qyApi('centerInside4cld.uncheckOrder', id)({ data })),
      reload,
      tell('uncheck'),
    ],
  },
  {
    text: '取消复审',
    type: 'danger',
    right: 'unReCheck',
    shown: isRechecked,
    steps: [
      ask('确定要取消复审该单据吗?'),
      send((id, data) => $qyApi('centerInside4cld.unReCheck', id)({ data })),
      reload,
      say('取消复审成功'),
    ],
  },
  {
    text: '审核',
    type: 'info',
    right: 'check',
    shown: isAt('unCheck', 'unSubmit', 'returned'),
    steps: [
      askTo('check'),
      linesOrDelete,
      save,
      audit((id, data) => $qyApi('centerInside4cld.checkOrder', id)({ data }), {
        isToContinue: { hasNoticed: true },
      }),
      reload,
      sayAnswer,
    ],
  },
  {
    text: '提交',
    type: 'info',
    right: 'submit',
    shown: isUnsent,
    steps: [
      askTo('submit'),
      linesOrDelete,
      save,
      send((id) => $qyApi('centerInside4cld.submitOrder', id)),
      reload,
      tell('submit'),
    ],
  },
  {
    text: '保存',
    type: 'primary',
    right: 'save',
    shown: isUnsent,
    steps: [askTo('save'), linesOrDelete, save, reload, tell('save')],
  },
  {
    text: '复审',
    type: 'info',
    right: 'reCheck',
    shown: isCheckedOnce,
    steps: [
      ask('确定要复审该单据吗?'),
      send((id, data) => $qyApi('centerInside4cld.checkAgain', id)({ data })),
      reload,
      say('复审成功'),
    ],
  },
]

/** While the goods are being weighed, only a copy can be made. */
export const transferActions: ActionRow<TransferBill>[] = [
  {
    text: '更多',
    type: 'primary',
    right: 'copy',
    shown: ({ id }) => Boolean(id),
    steps: [refuseFor(headerReasons('fail')), offerMore],
  },
  ...rows.map((row) => ({
    ...row,
    shown: (header: TransferHeader) => isWeighingAtRest(header) && (row.shown?.(header) ?? true),
  })),
]

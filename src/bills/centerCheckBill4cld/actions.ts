import type { BillFunction } from '@/core/pure/permissionTables'
import { router } from '@/core/router'
import {
  ask,
  decide,
  leave,
  refuseWhileOpen,
  reload,
  runSteps,
  say,
  saveChanges,
  send,
  tell,
  type ActionRow,
  type Request,
  type Step,
} from '@/bill-common/actions'
import { chooseUnscanned } from '@/bill-common/cloud/auditChoices'
import { cloudActions } from '@/bill-common/cloud/cloudActions'
import { isUnsubmitted } from '@/bill-common/cloud/cloudBill'
import { liveLines } from '@/bill-common/lines'
import { chooseOne } from '@/ui/popups/choices'
import type { LeaveQuestion } from '@/bill-common/useLeaveQuestion'
import { callApi, handleApiError } from '@/server'
import { showConfirm } from '@/ui/messages'
import { refusalOf } from '@/core/pure/envelope'
import { isAt, centerCheckBill4cld, type Bill, type Header } from './family'
import { pickNewGoods } from './pickNewGoods'
import { unscannedRule } from './params'

type Steps = Step<Bill>[]

export const checkHeader = refuseWhileOpen<Header>([
  { applies: ({ rdcDTO }) => !rdcDTO?.id, message: '请先选择配送中心!' },
  { applies: ({ houseDTO }) => !houseDTO?.id, message: '请先选择盘点仓库!' },
  { applies: ({ checkTypeDTO }) => !checkTypeDTO?.id, message: '请先选择盘点分类!' },
  { applies: ({ businessDate }) => !businessDate, message: '请先选择业务日期!' },
])

const { requests } = centerCheckBill4cld
const usual = cloudActions(centerCheckBill4cld, { halfWidth: true })
const save = saveChanges<Bill>(requests.save, isUnsubmitted)

/** Stores the changes of popups that edit many lines at once. */
export const storeLines: Steps = [save, reload, tell('save')]

export const leaving: LeaveQuestion<Bill> = {
  ...usual.leaving,
  // A difference bill can open this bill in its own place; going back then leads to that bill's list.
  lists: ['centerCheckIn4cld', 'centerCheckOut4cld'],
  instead: [checkHeader, save, leave],
}

/** Asks the server whether the bill can be audited. Its warnings become the question to the user. */
const findDoubts: Step<Bill> = async ({ id }, run) => {
  try {
    await callApi('centerCheckBill4cld.checkValidate', id)
    run.answer = '确定要审核该单据吗?'
  } catch (failure) {
    const { errorCode, message } = refusalOf(failure)
    if (errorCode !== '3') {
      await handleApiError(refusalOf(failure))
      throw failure
    }
    run.answer = message
  }
}
const askAnswer: Step<Bill> = (_bill, { answer }) => showConfirm({ message: String(answer) })

const audit: Step<Bill> = async (bill, run) => {
  const hasUnscanned = liveLines(bill.lines).some(({ scanFlag }) => scanFlag !== 1)
  const unScanItemFlag = await chooseUnscanned(unscannedRule(), hasUnscanned)
  const request: Request = (id, content) =>
    callApi('centerCheckBill4cld.checkOrder', id, unScanItemFlag, { data: { ...content, unScanItemFlag } })
  await runSteps(bill, [send(request)], run)
}

type Operation = (bill: Bill) => Promise<unknown>

/** Steps for a server operation that adds or changes many lines at once. */
const bulk = (question: string, operation: Operation, success: string): Steps => [
  ask(question),
  decide,
  save,
  (bill, run) => runSteps(bill, [send(() => operation(bill))], run),
  reload,
  say(success),
]

const importBy =
  (operation: 'importMustItem' | 'importCheckItem'): Operation =>
  ({ id, header }) =>
    callApi(`centerCheckBill4cld.${operation}`, id, {
      // The server expects the warehouse's name as its id here.
      data: { checkBillId: id, storeId: header.houseDTO?.name, checkWay: header.groupFlag },
    })

/** Lets the user pick further goods. Only stored bills accept them, and only while the server allows it. */
export const addGoods = (beyondPlan: boolean): Steps => [
  checkHeader,
  save,
  reload,
  ({ id }) => callApi('centerCheckBill4cld.canAddItem', id),
  (bill) => pickNewGoods(bill, beyondPlan),
]

const furtherActions: { rights: BillFunction<'centerCheckBill4cld'>[]; name: string; steps: Steps }[] = [
  {
    rights: ['actualAmountZero'],
    name: '实盘为0',
    steps: bulk(
      '确定进行实盘为0操作吗?',
      ({ id }) => callApi('centerCheckBill4cld.checkZero', id),
      '操作成功',
    ),
  },
  {
    rights: ['actualAmountEqualsAcc'],
    name: '实盘取账存',
    steps: bulk(
      '确定进行实盘取账存操作吗?',
      ({ id }) => callApi('centerCheckBill4cld.checkAccount', id),
      '操作成功',
    ),
  },
  {
    rights: ['importMustItems', 'allAddDetail'],
    name: '导入必盘品项',
    steps: bulk('确定进行导入必盘项操作吗?', importBy('importMustItem'), '导入成功'),
  },
  {
    rights: ['importCheckItems', 'allAddDetail'],
    name: '导入盘点品项',
    steps: bulk('确定进行导入盘点品项操作吗?', importBy('importCheckItem'), '导入成功'),
  },
  {
    rights: ['allAddDetail'],
    name: '追加',
    // Unlike the other entries, this one only adds to the bill.
    steps: [(bill, { isOffered }) => runSteps(bill, addGoods(true), { isOffered })],
  },
]

const offerMore: Step<Bill> = async (bill, run) => {
  const { steps } = await chooseOne(
    furtherActions.filter(({ rights }) => rights.every(centerCheckBill4cld.can)),
  )
  await runSteps(bill, steps, run)
}

/** Opens the bill that the audit has made of the differences, in place of this one. */
const goTo = (text: string, name: string, idOf: (header: Header) => string | undefined): ActionRow<Bill> => ({
  text,
  type: 'primary',
  shown: (header) => Boolean(idOf(header)),
  steps: [({ header }) => router.replace({ name, query: { orderId: idOf(header) } })],
})

export const actions: ActionRow<Bill>[] = [
  usual.remove,
  usual.giveBack,
  { ...usual.unaudit, shown: isAt('checked') },
  { ...usual.unRecheck, shown: isAt('rechecked') },
  {
    ...usual.audit,
    steps: [checkHeader, findDoubts, askAnswer, save, reload, audit, reload, say('审核成功')],
  },
  {
    ...usual.submit,
    steps: [checkHeader, ask('确定要提交该单据吗?'), save, send(requests.submit), reload, tell('submit')],
  },
  { ...usual.save, steps: [checkHeader, ask('确定要保存该单据吗?'), save, reload, tell('save')] },
  { ...usual.recheck, shown: isAt('checked', 'cancelRechecked') },
  goTo('去盘盈单', 'centerCheckIn4cldDetails', ({ checkInBill }) => checkInBill),
  goTo('去盘亏单', 'centerCheckOut4cldDetails', ({ checkOutBill }) => checkOutBill),
  {
    text: '更多',
    type: 'primary',
    right: 'save',
    shown: isUnsubmitted,
    steps: [checkHeader, offerMore],
  },
]

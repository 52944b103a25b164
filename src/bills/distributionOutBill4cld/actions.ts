import { stateFilters } from '@/core/pure/stateTables'
import {
  audit,
  reload,
  runSteps,
  say,
  sayAnswer,
  send,
  type ActionRow,
  type Request,
  type Step,
} from '@/bill-common/actions'
import { cloudActions, taxAgreements } from '@/bill-common/cloud/cloudActions'
import { isAt } from '@/bill-common/cloud/cloudBill'
import { liveLines } from '@/bill-common/lines'
import { chooseOne } from '@/ui/popups/choices'
import { callApi } from '@/server'
import { $qyToast, showConfirm, Stopped } from '@/ui/messages'
import { distributionOutBill4cld, isUnsorted, type Bill, type Header } from './family'
import { chooseReset, settleUnscanned } from './params'

const usual = cloudActions(distributionOutBill4cld, { halfWidth: true, savesAlways: true })
export const { leaving } = usual

/** Returns the question before an audit. Users who sort goods are told that the audit also ends the sorting. */
export const auditQuestion = (headers: readonly Header[]): string =>
  distributionOutBill4cld.can('sorting') && headers.some(isUnsorted)
    ? '所选择单据中分拣状态含有待分拣或分拣中单据，若强制审核单据分拣状态自动更新为：“已分拣”，是否继续审核？'
    : '是否审核所选单据？审核后单据将不能修改，确定要审核吗？'

const auditBill: Step<Bill> = async (bill, run) => {
  await showConfirm({ message: auditQuestion([bill.header]) })
  const reset = await chooseReset()
  await runSteps(bill, [usual.linesOrDelete, usual.saveStep, reload], run)

  const unScanItemFlag = await settleUnscanned()
  const request: Request = (id, content) => {
    const data = { ...content, unScanItemFlag }
    return reset === undefined
      ? distributionOutBill4cld.requests.audit(id, data)
      : callApi('distributionOutBill4cld.checkOrderByBusinessDate', id, reset, { data })
  }
  await runSteps(bill, [audit(request, taxAgreements), reload, sayAnswer], run)
}

export const sortingStates = stateFilters.sortingStateCld.actions.filter(({ id }) => id !== null)

const sort: Step<Bill> = async (bill, run) => {
  const current = String(bill.header.sortingState)
  const offered = sortingStates.map((state) => ({ ...state, disabled: state.id === current }))
  const { id: sortingState } = await chooseOne(offered, current)
  const order = (id: string) =>
    callApi('distributionOutBill4cld.sortingOrder', id, { data: { sortingState } })
  await runSteps(bill, [usual.linesOrDelete, usual.saveStep, send(order), reload, say('分拣成功')], run)
}

/** Reads the current stock of the bill's goods. It isn't part of the bill, and is lost at the next reading. */
export const calculateStock =
  (stock: Map<string, number>): Step<Bill> =>
  async (bill, run) => {
    await runSteps(bill, [usual.linesOrDelete, usual.saveStep, reload], run)
    stock.clear()
    const found = await callApi<{ dtid: string; mainAmount?: number | null }[]>(
      'distributionOutBill4cld.calculateCurrentInventory',
      bill.id,
    ).catch((failure: unknown) => {
      if (!(failure instanceof Stopped)) void $qyToast.fail('计算失败')
      throw failure
    })
    for (const { id, uuid } of liveLines(bill.lines)) {
      const figure = found.find(({ dtid }) => dtid === id)
      if (figure) stock.set(uuid, figure.mainAmount ?? 0)
    }
    await $qyToast.success('计算成功')
  }

export const actions: ActionRow<Bill>[] = [
  usual.remove,
  usual.giveBack,
  usual.unaudit,
  usual.unRecheck,
  { ...usual.audit, steps: [auditBill] },
  usual.submit,
  usual.save,
  usual.recheck,
  {
    text: '分拣',
    type: 'info',
    right: 'sorting',
    shown: (header) => !isAt('checked')(header),
    // Sorting can be undone.
    decides: false,
    steps: [sort],
  },
]

import type { Ref } from 'vue'
import { $qySysAuth } from '@/core/state/auth'
import { store } from '@/core/state/store'
import {
  ask,
  audit,
  leave,
  reload,
  remove,
  runSteps,
  say,
  send,
  type ActionRow,
  type Step,
} from '@/bill-common/actions'
import { askRefuseReason } from '@/bill-common/popups/askText'
import { $qyApi } from '@/server'
import { showConfirm } from '@/ui/messages'
import { auditQuestions, evaluateSupplier, offerEvaluation } from './audit'
import { issueQuickly } from './quickIssue'
import { can, isFromHecaitong, isWeighingFree, type StockInBill, type StockInHeader } from './record'
import {
  agreeEdiPrice,
  auditBill,
  cancelWeighing,
  deleteBill,
  endWeighing,
  recheckBill,
  refuseEdiPrice,
  sendToWeighing,
  unauditBill,
  undoRecheck,
} from './requests'
import { check, refreshPrices, save, saveAtOnce } from './steps'

const askToCancelWeighing: Step<StockInBill> = ({ header }) =>
  showConfirm({
    message:
      header.weightState === 2
        ? '称重中的单据，取消称重后电子秤可以继续称重并传回数据！确定要取消称重吗'
        : '确定要取消称重吗?',
  })

const refuseApproval: Step<StockInBill> = async (bill, run) => {
  const data = await askRefuseReason({ mayBeEmpty: true })
  await runSteps(bill, [send((id) => $qyApi('stockInBill.refuseBill', id)({ data }))], run)
}

const isOpen = (header: StockInHeader) => header.billState === 0 && isWeighingFree(header)
const isAt = ({ progress = '' }: StockInHeader, ...codes: string[]) => codes.includes(progress)

const hasEdiPrice = (header: StockInHeader) =>
  isOpen(header) &&
  header.ediSendState === 3 &&
  [0, 2].includes(header.stockType ?? -1) &&
  isAt(header, '-1', '0')

/** The buttons of a stored bill. `needsApproval` is unknown until the server has said so. */
export function stockInActions(needsApproval: Readonly<Ref<boolean | undefined>>): ActionRow<StockInBill>[] {
  const isInApproval = (header: StockInHeader) =>
    Boolean(needsApproval.value) && $qySysAuth('shopStockInBill.sysEnableApproval') && isWeighingFree(header)
  const isMyTurn = (header: StockInHeader) =>
    isInApproval(header) && Number(header.progress) > 0 && header.viewState === '1'

  const rows: (ActionRow<StockInBill> & Required<Pick<ActionRow<StockInBill>, 'shown'>>)[] = [
    {
      text: '删除',
      type: 'danger',
      right: 'del',
      shown: (header) => isOpen(header) && isAt(header, '-3', '-2', '-1', '0') && !isFromHecaitong(header),
      steps: [ask('确定要删除该单据吗?'), remove(deleteBill), say('删除成功'), leave],
    },
    {
      text: '保存',
      type: 'info',
      right: 'save',
      shown: (header) => isOpen(header) && isAt(header, '-3', '-1', '0'),
      steps: [ask('确定要保存该单据吗?'), ...check, ...saveAtOnce],
    },
    {
      text: '审核',
      type: 'primary',
      right: 'check',
      shown: (header) =>
        isOpen(header) && (!needsApproval.value || !can('submitStoreBill') || isAt(header, '-2', '-1')),
      steps: [
        ...check,
        ...auditQuestions,
        ...check,
        audit(auditBill),
        reload,
        say('审核成功'),
        offerEvaluation,
      ],
    },
    {
      text: '反审',
      type: 'danger',
      right: 'unCheck',
      shown: (header) => header.billState === 1 && header.billReState === 0 && isWeighingFree(header),
      steps: [ask('确定要反审该单据吗?'), send(unauditBill), reload, say('反审成功')],
    },
    {
      text: '复审',
      type: 'primary',
      right: 'reCheck',
      shown: ({ billState, billReState }) => billState === 1 && billReState === 0,
      steps: [ask('确定要复审该单据吗?'), send(recheckBill), reload, say('复审成功')],
    },
    {
      text: '取消复审',
      type: 'danger',
      right: 'unReCheck',
      shown: ({ billReState }) => billReState === 1,
      steps: [ask('确定要取消复审该单据吗?'), send(undoRecheck), reload, say('取消复审成功')],
    },
    {
      text: '同意EDI价格',
      type: 'info',
      right: 'agree',
      shown: (header) => hasEdiPrice(header) && header.ediPriceFlag === '0',
      steps: [ask('确定同意EDI价格吗？'), send((id) => agreeEdiPrice(id)), reload, say('同意EDI价格成功')],
    },
    {
      text: '拒绝EDI价格',
      type: 'info',
      right: 'agree',
      shown: (header) => hasEdiPrice(header) && header.ediPriceFlag === '1',
      steps: [ask('确定拒绝EDI价格吗？'), send((id) => refuseEdiPrice(id)), reload, say('拒绝EDI价格成功')],
    },
    {
      text: '下发称重',
      type: 'info',
      right: 'weighState',
      shown: (header) => isOpen(header) && isAt(header, '-3', '-1', '0') && !isFromHecaitong(header),
      steps: [...check, ask('确定要下发称重吗?'), send(sendToWeighing), reload, say('下发称重成功')],
    },
    {
      text: '取消称重',
      type: 'danger',
      right: 'weighState',
      shown: (header) => header.billState === 0 && !isWeighingFree(header) && isAt(header, '-1', '0'),
      steps: [...check, askToCancelWeighing, send((id) => cancelWeighing(id)), reload, say('取消称重成功')],
    },
    {
      text: '结束称重',
      type: 'info',
      right: 'weighState',
      shown: ({ billState, weightState }) =>
        billState === 0 && weightState === 2 && Boolean(store.systemParams.sysDZCManyLower),
      steps: [
        ask('结束称重后将不再接收此单据的称重数据'),
        send((id) => endWeighing(id)),
        reload,
        say('结束称重成功'),
      ],
    },
    {
      text: '快速领用',
      type: 'info',
      right: 'quickAccess',
      shown: ({ billState, stockType }) => billState === 1 && stockType === 0,
      steps: [issueQuickly],
    },
    {
      text: '供货商评价',
      type: 'info',
      right: 'evaluate',
      shown: ({ billState, stockType }) =>
        billState === 1 && stockType !== 2 && store.systemParams.sysSupplierEvaluate !== 0,
      steps: [evaluateSupplier],
    },
    {
      text: '刷新价格',
      type: 'info',
      right: 'refreshMoney',
      shown: (header) =>
        isOpen(header) && isAt(header, '-3', '-1', '0') && ![10, 21].includes(header.autoType ?? 1),
      steps: refreshPrices,
    },
    {
      text: '提交审批',
      type: 'primary',
      right: 'submitStoreBill',
      shown: (header) => isInApproval(header) && isAt(header, '-3', '0'),
      steps: [
        ask('确定要提交单据?'),
        ...check,
        save,
        send((id) => $qyApi('stockInBill.submitStoreBill', id)),
        reload,
        say('提交审批成功'),
      ],
    },
    {
      text: '取消提交',
      type: 'danger',
      right: 'unSubmitStoreBill',
      shown: (header) => isInApproval(header) && isAt(header, '1'),
      steps: [
        ask('确定要取消提交单据?'),
        ...check,
        send((id) => $qyApi('stockInBill.unSubmitStoreBill', id)),
        reload,
        say('取消提交审批成功'),
      ],
    },
    {
      text: '审批通过',
      type: 'primary',
      right: 'agreedBill',
      shown: isMyTurn,
      steps: [
        ask('确定要审批通过单据?'),
        ...check,
        send((id) => $qyApi('stockInBill.agreedBill', id)),
        reload,
        say('审批通过成功'),
      ],
    },
    {
      text: '审批拒绝',
      type: 'danger',
      right: 'refuseBill',
      shown: isMyTurn,
      steps: [ask('确定要审批拒绝单据?'), ...check, refuseApproval, reload, say('审批拒绝成功')],
    },
  ]
  return rows.map((row) => ({
    ...row,
    shown: (header) => needsApproval.value !== undefined && row.shown(header),
  }))
}

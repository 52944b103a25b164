import type { BillFunction } from '@/core/pure/permissionTables'
import { store } from '@/core/state/store'
import { $qyToast, showAlert, showConfirm } from '@/ui/messages'
import {
  ask,
  askToDelete,
  audit,
  create,
  leave,
  needLines,
  reload,
  remove,
  runSteps,
  saveChanges,
  saveFirst,
  say,
  send,
  showCreated,
  type ActionRow,
  type Step,
} from '../actions'
import type { BillLine } from '../lines'
import { askRefuseReason } from '@/ui/popups/askText'
import type { AnyBill, BillEditor } from '../useBillEditor'
import type { J4Family } from './j4Family'
import {
  isAtStage,
  isFreeToAudit,
  isMyTurn,
  isOpen,
  isWeighingFree,
  takesApproval,
  type J4Header,
} from './j4Header'

/** Ends an action on a bill without lines. */
export const refuseEmpty = needLines(() => $qyToast.fail('单据明细不能为空'))

/** Shows the server's message after a save, or the usual one. */
export const saySaved: Step = (_bill, { answer }) =>
  $qyToast.success((answer as { message?: string } | undefined)?.message || '保存成功')

/** Shows the server's message until the user has read it. */
export const alertAnswer: Step = (_bill, { answer }) =>
  showAlert({ message: (answer as { message?: string } | undefined)?.message ?? '' })

/** Returns the button with a further condition for showing it. */
export const onlyIf = <Bill extends AnyBill, Right>(
  condition: (header: Bill['header']) => boolean,
  row: ActionRow<Bill, Right>,
): ActionRow<Bill, Right> => ({
  ...row,
  shown: (header, bill) => condition(header) && (row.shown?.(header, bill) ?? true),
})

interface Options<Bill> {
  /** Run after the question of an audit, a save or a submission, but before the question of weighing. */
  checks?: readonly Step<Bill>[]
  /** Replaces `refuseEmpty`, which runs before most actions. */
  checkContent?: Step<Bill>
  /** Shows the success of a save; by default with the server's message. */
  saved?: Step
  /** Shows the success of an approval. */
  agreed?: Step
  /** Lets the user refuse an approval without a reason. */
  reasonMayBeEmpty?: boolean
  /** Approvers may edit the bill. Their changes are saved before it moves on. */
  approversWrite?: boolean
  /** The audit of a bill without lines can be taken back. */
  unauditsEmpty?: boolean
}

const askToStopWeighing = ({ header }: { header: J4Header }) =>
  showConfirm({
    message:
      header.weightState === 2
        ? '称重中的单据，取消称重后电子秤可以继续称重并传回数据！确定要取消称重吗'
        : '确定要取消称重吗?',
  })

/**
 * The usual buttons of the on-premises server's bills. A family lists the ones that it has, and changes details:
 * `{ ...usual.remove, right: 'delete' }`. Buttons that work differently are written by hand.
 */
export function j4Actions<Header extends J4Header, Line extends BillLine>(
  { requests, approval, isStorable }: J4Family<Header, Line>,
  {
    checks = [],
    checkContent = refuseEmpty,
    saved = saySaved,
    agreed = say('审批通过成功'),
    reasonMayBeEmpty: mayBeEmpty,
    approversWrite,
    unauditsEmpty,
  }: Options<BillEditor<Header, Line>> = {},
) {
  type Bill = BillEditor<Header, Line>
  type Shown = Required<Pick<ActionRow<Bill>, 'shown'>>

  /** Families without an approval ignore the stage that the server sends. */
  const isAt = (header: Header, ...stages: string[]) => !approval || isAtStage(header, ...stages)
  const ready = [...checks, checkContent]

  const storeWritten = approversWrite ? [saveChanges<Bill>(requests.save, () => true)] : []

  const refuseApproval: Step<Bill> = async (bill, run) => {
    const reason = await askRefuseReason({ mayBeEmpty })
    await runSteps(bill, [...storeWritten, send((id) => requests.refuse(id, reason))], run)
  }

  const button = <Right extends BillFunction>(
    text: string,
    type: ActionRow<Bill>['type'],
    right: Right,
    shown: Shown['shown'],
    steps: Step<Bill>[],
    rules?: Pick<ActionRow<Bill>, 'decides'>,
  ): ActionRow<Bill, Right> & Shown => ({ text, type, right, shown, steps, ...rules })
  const undecided = { decides: false } as const

  return {
    remove: button('删除', 'danger', 'del', (h) => isOpen(h) && isAt(h, '-3', '-2', '-1', '0'), [
      askToDelete('确定要删除该单据吗?'),
      remove(requests.remove),
      say('删除成功'),
      leave,
    ]),
    audit: button(
      '审核',
      'info',
      'check',
      (h, bill) => isOpen(h) && (!takesApproval(bill) || isFreeToAudit(h, bill)),
      [ask('确定要审核该单据吗?'), ...ready, audit(requests.audit), reload, say('审核成功')],
    ),
    unaudit: button(
      '反审',
      'danger',
      'unCheck',
      (h) => h.billState === 1 && isWeighingFree(h),
      [
        ask('确定要反审该单据吗?'),
        ...(unauditsEmpty ? [] : [checkContent]),
        send(requests.unaudit),
        reload,
        say('反审成功'),
      ],
      undecided,
    ),
    save: button(
      '保存',
      'primary',
      'save',
      isStorable,
      [ask('确定要保存该单据吗?'), ...ready, send(requests.save), reload, saved],
      undecided,
    ),
    recheck: button('复审', 'info', 'reCheck', (h) => h.billState === 1 && h.billReState === 0, [
      ask('确定要复审该单据吗?'),
      send(requests.recheck),
      reload,
      say('复审成功'),
    ]),
    unRecheck: button(
      '取消复审',
      'danger',
      'unReCheck',
      (h) => h.billReState === 1,
      [ask('确定要取消复审该单据吗?'), send(requests.unRecheck), reload, say('取消复审成功')],
      undecided,
    ),

    weigh: button(
      '下发称重',
      'info',
      'weighState',
      (h) => isOpen(h) && isAt(h, '-3', '-1', '0'),
      [...ready, ask('确定要下发称重吗?'), send(requests.weigh), reload, say('下发称重成功')],
      undecided,
    ),
    unweigh: button(
      '取消称重',
      'danger',
      'weighState',
      (h) => h.billState === 0 && !isWeighingFree(h) && isAt(h, '-1', '0'),
      [checkContent, askToStopWeighing, send(requests.unweigh), reload, say('取消称重成功')],
      undecided,
    ),
    endWeighing: button(
      '结束称重',
      'info',
      'weighState',
      (h) => h.billState === 0 && h.weightState === 2 && Boolean(store.systemParams.sysDZCManyLower),
      [ask('结束称重后将不再接收此单据的称重数据'), send(requests.endWeighing), reload, say('结束称重成功')],
      undecided,
    ),

    submit: button(
      '提交审批',
      'primary',
      'submitStoreBill',
      (h, bill) => takesApproval(bill) && isAt(h, '-3', '0'),
      [
        ask('确定要提交单据?'),
        // A submitted bill is closed: nothing that is missing can be added to it.
        ...ready,
        saveFirst(requests.save),
        send(requests.submit),
        reload,
        say('提交审批成功'),
      ],
    ),
    withdraw: button(
      '取消提交',
      'danger',
      'unSubmitStoreBill',
      (h, bill) => takesApproval(bill) && isAt(h, '1'),
      [
        ask('确定要取消提交单据?'),
        checkContent,
        ...storeWritten,
        send(requests.withdraw),
        reload,
        say('取消提交审批成功'),
      ],
      undecided,
    ),
    agree: button('审批通过', 'primary', 'agreedBill', isMyTurn, [
      ask('确定要审批通过单据?'),
      checkContent,
      ...storeWritten,
      send(requests.agree),
      reload,
      agreed,
    ]),
    refuse: button('审批拒绝', 'danger', 'refuseBill', isMyTurn, [
      ask('确定要审批拒绝单据?'),
      checkContent,
      refuseApproval,
      reload,
      say('审批拒绝成功'),
    ]),
  }
}

/** Returns further fields for the request that creates a bill. */
export type CompleteRequest<Bill extends BillEditor<J4Header, BillLine>> = (
  header: Bill['header'],
  lines: Bill['lines'],
) => object

interface NewBill<Bill extends BillEditor<J4Header, BillLine>> {
  /** Offered when the bill has no lines. */
  addLines: (bill: Bill) => unknown
  /** Run after the question. */
  checks?: readonly Step<Bill>[]
  more?: CompleteRequest<Bill>
}

/** The steps of a create screen's button. */
export const createSteps = <Header extends J4Header, Line extends BillLine>(
  family: J4Family<Header, Line>,
  { addLines, checks = [], more }: NewBill<BillEditor<Header, Line>>,
): Step<BillEditor<Header, Line>>[] => [
  ask('确定生成单据吗?'),
  ...checks,
  needLines(addLines),
  create<BillEditor<Header, Line>>(family.requests, more),
  say('生成单据成功'),
  showCreated,
]

import type { BillFunction } from '@/core/pure/permissionTables'
import {
  ask,
  askToDelete,
  askTo,
  audit,
  copy,
  decide,
  isOffered,
  leave,
  needLines,
  reload,
  remove,
  say,
  sayAnswer,
  saveChanges,
  send,
  tell,
  type ActionRow,
  type Step,
} from '../actions'
import type { LeaveQuestion } from '../useLeaveQuestion'
import type { CloudFamily } from './cloudFamily'
import { isAt, isCheckedOnce, isRechecked, isUnsubmitted, type CloudHeader } from './cloudBill'
import type { BillLine } from '../lines'
import { refuse } from '../refuse'
import type { BillEditor } from '../useBillEditor'

interface CloudActionOptions<Header extends CloudHeader, Line extends BillLine> {
  /** Run after the question, before the content is sent. */
  checks?: Step<BillEditor<Header, Line>>[]
  /** The header fields by which an audit says that the user agrees, by the code of the server's question. */
  agreements?: Record<string, object>
  /** The questions end with a half-width question mark. */
  halfWidth?: boolean
  /** Saves a bill even if it has no changes. */
  savesAlways?: boolean
}

/** The agreements for bills whose server may also ask about the tax. */
export const taxAgreements = {
  isToContinue: { hasNoticed: true },
  isToContinue4Tax: { toContinue4Tax: '1' },
}

const verbs = { save: '保存', submit: '提交', check: '审核', returned: '退回', uncheck: '反审' }

/**
 * The usual actions of the cloud server's bills. A family lists the buttons that it has, and writes buttons that
 * work differently by hand.
 */
export function cloudActions<Header extends CloudHeader, Line extends BillLine>(
  { requests, isBeingWeighed, isStorable }: CloudFamily<Header, Line>,
  {
    checks = [],
    agreements = { isToContinue: { hasNoticed: true } },
    halfWidth,
    savesAlways,
  }: CloudActionOptions<Header, Line> = {},
) {
  type Bill = BillEditor<Header, Line>
  const askFor = (action: keyof typeof verbs) =>
    halfWidth ? ask(`确定要${verbs[action]}该单据吗?`) : askTo(action)
  const save = saveChanges<Bill>(requests.save, isStorable, savesAlways)

  /** Returns a button that is hidden while the goods are being weighed. */
  const button = <Right extends BillFunction>(
    text: string,
    type: ActionRow<Bill>['type'],
    right: Right,
    shown: (header: Header) => boolean,
    steps: Step<Bill>[],
    rules?: Pick<ActionRow<Bill>, 'decides'>,
  ): ActionRow<Bill, Right> => ({
    text,
    type,
    right,
    shown: (header) => !isBeingWeighed(header) && shown(header),
    steps,
    ...rules,
  })
  const undecided = { decides: false } as const

  const removal: Step<Bill>[] = [remove(requests.remove), say('删除成功'), leave]
  const removeButton = button('删除', 'danger', 'del', isUnsubmitted, [
    askToDelete('确定要删除该单据吗?'),
    ...removal,
  ])
  const linesOrDelete = needLines<Bill>(
    (bill) => isOffered(bill, removeButton) || refuse('单据明细不能为空', 'fail'),
    decide,
    askToDelete('当前单据没有明细,是否要删除该单据吗?'),
    ...removal,
  )
  const ready: Step<Bill>[] = [linesOrDelete, ...checks]

  return {
    remove: removeButton,
    giveBack: button('退回', 'danger', 'drawback', isAt('unCheck'), [
      askFor('returned'),
      send(requests.giveBack),
      reload,
      tell('returned'),
    ]),
    unaudit: button(
      '反审',
      'danger',
      'unCheck',
      isCheckedOnce,
      [askFor('uncheck'), send(requests.unaudit), reload, tell('uncheck')],
      undecided,
    ),
    unRecheck: button(
      '取消复审',
      'danger',
      'unReCheck',
      isRechecked,
      [ask('确定要取消复审该单据吗?'), send(requests.unRecheck), reload, say('取消复审成功')],
      undecided,
    ),
    audit: button('审核', 'info', 'check', isAt('unCheck', 'unSubmit', 'returned'), [
      askFor('check'),
      ...ready,
      save,
      audit(requests.audit, agreements),
      reload,
      sayAnswer,
    ]),
    submit: button('提交', 'info', 'submit', isUnsubmitted, [
      askFor('submit'),
      ...ready,
      save,
      send(requests.submit),
      reload,
      tell('submit'),
    ]),
    save: button(
      '保存',
      'primary',
      'save',
      isStorable,
      [askFor('save'), ...ready, save, reload, tell('save')],
      undecided,
    ),
    recheck: button('复审', 'info', 'reCheck', isCheckedOnce, [
      ask('确定要复审该单据吗?'),
      send(requests.recheck),
      reload,
      say('复审成功'),
    ]),

    copySteps: [askTo('copy'), ...ready, copy(requests.copy), tell('copy')] as Step<Bill>[],
    /** The question when the user leaves a changed bill. */
    leaving: {
      applies: (bill) => bill.isChanged(),
      message: '当前单据已修改<br/>是否保存单据?',
      instead: [...ready, save, leave],
    } satisfies LeaveQuestion<Bill>,
    /** Steps for the family's own actions. */
    linesOrDelete,
    saveStep: save,
  }
}

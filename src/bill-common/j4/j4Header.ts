import type { Named } from '../family'
import type { BillLine } from '../lines'
import { refuse } from '../refuse'
import type { BillEditor } from '../useBillEditor'

/** What the headers of the on-premises server's bills have in common. Times are in milliseconds. */
export interface J4Header {
  id?: string
  sysbillCode?: string
  manualCode?: string
  /** 1: audited. */
  billState?: number
  /** 1: checked again after the audit. 2: no longer. */
  billReState?: number
  /** 0 not weighed, 1 waiting for the scale, 2 on it, 3 weighed. */
  weightState?: number
  /** "-1" without approval, "0" not submitted, "1" and more under way, "-2" approved, "-3" refused. */
  progress?: string | null
  /** "1": it is this user's turn to approve. */
  viewState?: string
  progressRoleName?: string
  progressEmpsName?: string
  refuseReason?: string
  /** How the bill was made. */
  autoType?: number
  businessDate?: number
  billDate?: number
  checkDate?: number
  billEmp?: string
  checkEmp?: string
  billMemo?: string
  shopDTO?: Named
  businessTypeDTO?: Named
  updateIndicator?: string
}

/** Not on its way to the scale station, and not there. */
export const isWeighingFree = ({ weightState }: J4Header): boolean => weightState !== 1 && weightState !== 2

/** Not checked again after its audit, or no longer. */
export const isUnrechecked = ({ billReState }: J4Header): boolean => billReState !== 1

/** Neither audited nor being weighed. */
export const isOpen = (header: J4Header): boolean => header.billState === 0 && isWeighingFree(header)

/**
 * Whether the approval has come to one of these stages. A bill that doesn't know the field may be at any of them; one
 * that has nothing in it needs no approval.
 */
export const isAtStage = ({ progress }: J4Header, ...stages: string[]): boolean =>
  progress === undefined || stages.includes(progress ?? '-1')

/** Submitted or approved: the bill is no longer its maker's. A refused one is again. */
export const isSubmitted = ({ progress }: J4Header): boolean => Number(progress) > 0 || progress === '-2'

const turns: Partial<Record<string, string>> = { '0': '无需处理', '1': '待处理' }
const stages: Partial<Record<string, string>> = { '0': '未提交', '-2': '已完成', '-3': '拒绝' }

/** Whether a bill in its approval waits for the user. */
const turnLabel = (header: J4Header): string | undefined =>
  header.id && !isAtStage(header, '-1', '-2') ? turns[header.viewState ?? ''] : undefined

type Approvable = Pick<BillEditor<J4Header, BillLine>, 'needsApproval' | 'family'>
type Labelled = Approvable & Pick<BillEditor<J4Header, BillLine>, 'header'>

/** Whether a bill goes through an approval: it needs one, and this server has that switched on. */
export const takesApproval = ({ needsApproval, family }: Approvable): boolean =>
  Boolean(needsApproval && family.approval?.isOn())

/** Whoever can submit a bill waits for its approval before the audit, even where that is switched off. */
export const isPastApproval = (header: J4Header, { needsApproval, family }: Approvable): boolean =>
  !needsApproval || !family.can('submitStoreBill') || isAtStage(header, '-2', '-1')

/** For labels that only users see who can withdraw a bill. */
export const approvalTurnLabel = ({ header, needsApproval, family }: Labelled): string | undefined =>
  needsApproval && family.can('unSubmitStoreBill') ? turnLabel(header) : undefined

/** The labels at the head of a bill. */
export function stateLabels(bill: Labelled): (string | undefined)[] {
  const { header } = bill
  const { billState = -1, weightState, progress } = header
  const isInApproval = Boolean(header.id) && takesApproval(bill)
  return [
    ['未审核', '已审核'][billState],
    isInApproval ? turnLabel(header) : undefined,
    isInApproval ? (Number(progress) > 0 ? '审批中' : stages[progress ?? '']) : undefined,
    weightState === 1 ? '待称重' : undefined,
  ]
}

type May = (code: 'save') => boolean

/** Bills are closed when they are audited or at the scale, and to users without the right to save them. */
export const closedTo =
  (can: May) =>
  (header: J4Header): boolean =>
    header.billState === 1 || !isWeighingFree(header) || !can('save')

/** Whoever may add a bill fills it in, also without the right to save stored ones. */
export const storedClosedTo =
  (can: May) =>
  ({ id, billState }: J4Header): boolean =>
    Boolean(id) && (billState === 1 || !can('save'))

/**
 * Locks of bills that go through an approval: submitted, they are no longer their maker's. A refused one is changed in
 * its header and in the cells of its lines alone.
 */
export function approvalLocks<Header extends J4Header>(isClosed: (header: Header) => boolean) {
  const isTaken = (header: Header) => isClosed(header) || isSubmitted(header)
  return {
    header: isTaken,
    lines: isTaken,
    editor: (header: Header) => isClosed(header) || (Boolean(header.id) && !isAtStage(header, '-1', '0')),
  }
}

/** Refuses to go on without one of these fields. New and stored bills say so in different ways. */
export function needFields({ id }: J4Header, fields: Record<string, unknown>): void {
  const missing = Object.keys(fields).find((label) => !fields[label])
  if (missing) refuse(`请选择${missing}${id ? '!' : '！'}`, id ? 'fail' : 'top')
}

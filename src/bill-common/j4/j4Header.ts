import type { BillPart, Named } from '../family'
import type { BillLine } from '../lines'
import { refuse } from '../refuse'
import type { BillEditor } from '../useBillEditor'

/** The header fields that most bills of the on-premises server share. Times are in milliseconds. */
export interface J4Header {
  id?: string
  sysbillCode?: string
  manualCode?: string
  /** 1: audited. */
  billState?: number
  /** Second check (复审), after the audit. 1: done. 2: taken back. */
  billReState?: number
  /** 0 not weighed, 1 waiting for the scale, 2 being weighed, 3 weighed. */
  weightState?: number
  /** Approval: "-1" not needed, "0" not submitted, "1" and above in progress, "-2" approved, "-3" refused. */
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

/** Whether the bill is neither waiting for the scale nor being weighed. */
export const isWeighingFree = ({ weightState }: J4Header): boolean => weightState !== 1 && weightState !== 2

/** Whether the bill has no second check (复审), or had it taken back. */
export const isUnrechecked = ({ billReState }: J4Header): boolean => billReState !== 1

export const isUnaudited = ({ billState }: J4Header): boolean => billState === 0

/** Whether the bill is neither audited nor being weighed. */
export const isOpen = (header: J4Header): boolean => isUnaudited(header) && isWeighingFree(header)

/**
 * Whether the approval is at one of these stages. A bill without the field passes at any stage; null in it
 * means that no approval is needed.
 */
export const isAtStage = ({ progress }: J4Header, ...stages: string[]): boolean =>
  progress === undefined || stages.includes(progress ?? '-1')

/** Whether the bill is submitted or approved, which closes it to its maker. A refusal opens it again. */
export const isSubmitted = ({ progress }: J4Header): boolean => Number(progress) > 0 || progress === '-2'

const turns: Partial<Record<string, string>> = { '0': '无需处理', '1': '待处理' }
const stages: Partial<Record<string, string>> = { '0': '未提交', '-2': '已完成', '-3': '拒绝' }

/** Returns the label that says whether a bill in its approval waits for this user. */
const turnLabel = (header: J4Header): string | undefined =>
  header.id && !isAtStage(header, '-1', '-2') ? turns[header.viewState ?? ''] : undefined

type Approvable = Pick<BillEditor<J4Header, BillLine>, 'needsApproval' | 'family'>
type Labelled = Approvable & Pick<BillEditor<J4Header, BillLine>, 'header'>

/** Whether a bill goes through an approval: it needs one, and this server has approvals switched on. */
export const takesApproval = ({ needsApproval, family }: Approvable): boolean =>
  Boolean(needsApproval && family.approval?.isOn())

/** Whether the bill waits for this user's approval. */
export const isMyTurn = ({ progress, viewState }: J4Header, bill: Approvable): boolean =>
  takesApproval(bill) && Number(progress) > 0 && viewState === '1'

/**
 * Whether the stage of an approval lets the bill be audited. If nobody learns whether a bill needs one, the server judges
 * the audit itself, as long as the bill isn't submitted.
 */
export const isFreeToAudit = (
  header: J4Header,
  { needsApproval }: Pick<Approvable, 'needsApproval'>,
): boolean => isAtStage(header, '-2', '-1') || (needsApproval === 'unknown' && isAtStage(header, '0'))

/**
 * Whether the approval no longer holds up the audit. Users who can submit a bill wait for its approval, even
 * where approvals are switched off.
 */
export const isPastApproval = (header: J4Header, bill: Approvable): boolean =>
  !bill.needsApproval || !bill.family.can('submitStoreBill') || isFreeToAudit(header, bill)

/** Returns the label about the user's turn, which only users who can withdraw a bill see. */
export const approvalTurnLabel = ({ header, needsApproval, family }: Labelled): string | undefined =>
  needsApproval && family.can('unSubmitStoreBill') ? turnLabel(header) : undefined

/** Returns the state labels at the top of a bill. */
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

/** Closes bills that are audited or at the scale, and all bills to users without the right to save. */
export const closedTo =
  (can: May) =>
  (header: J4Header): boolean =>
    header.billState === 1 || !isWeighingFree(header) || !can('save')

/** For `isEditable`: closes parts of a bill whose approval was refused. */
export const closedByRefusal =
  (...closed: BillPart[]) =>
  (header: J4Header, part: BillPart): boolean =>
    !closed.includes(part) || isAtStage(header, '-1', '0')

/** Refuses to go on while one of the fields is empty. New and stored bills have different messages. */
export function needFields({ id }: J4Header, fields: Record<string, unknown>): void {
  const missing = Object.keys(fields).find((label) => !fields[label])
  if (missing) refuse(`请选择${missing}${id ? '!' : '！'}`, id ? 'fail' : 'top')
}

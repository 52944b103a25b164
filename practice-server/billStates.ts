import type { BillResource, Operation, StatePart, Step } from './bill'
import { isInApproval } from './billFilters'
import { copyBill } from './billStore'
import { Refusal } from './route'
import type { Bill, Fields, Server } from './types'
import type { World } from './world'

interface FamilyStates {
  preset: Fields
  /**
   * The field with the bill's state, its value after the audit, and the values in
   * which the bill may be edited.
   */
  state: { field: string; audited: unknown; open: readonly unknown[] }
  operations: Record<string, Operation>
}

export const same = (names: string[], operation: Operation): Record<string, Operation> =>
  Object.fromEntries(names.map((name) => [name, operation]))

/** Copies the bill without returning the copy's id. */
export const copySilently: Operation = (call) => {
  copyBill(call, call.resource, call.bill)
  return { message: '复制成功' }
}

/**
 * The operations after the audit of a cloud bill. Families use different values for the
 * second check: text or numbers.
 */
export const afterAudit = (open: string | number, rechecked: string | number): Record<string, Operation> => ({
  ...same(['unCheck', 'examineBackBill'], {
    from: { billStateFlag: '3', billReState: open },
    set: { billStateFlag: '4' },
  }),
  ...same(['reCheck', 'reCheckBill'], {
    from: { billStateFlag: '3', billReState: open },
    set: { billReState: rechecked },
  }),
  ...same(['unReCheck', 'unReCheckBill'], { from: { billReState: rechecked }, set: { billReState: open } }),
})

/** The fields of a new bill for each part of its state. */
const stateParts: Record<StatePart, Fields> = {
  recheck: { billReState: 0 },
  weighing: { weightState: 0 },
  approval: { progress: '-1', viewState: '0' },
  source: { autoType: 1 },
}

/** Audits a bill on the on-premises server. */
export const audit: Step = { from: { billState: 0 }, set: { billState: 1 }, message: '审核成功' }

export const refuseApproval: Step = {
  from: { viewState: '1' },
  set: { progress: '-3', viewState: '0' },
  change: ({ bill, fields }) => Object.assign(bill, { refuseReason: fields.refuseReason }),
}

/** The states of bills on both kinds of server, and the operations that change them. */
export const billStates: Record<Server, FamilyStates> = {
  j4: {
    preset: { billState: 0 },
    state: { field: 'billState', audited: 1, open: [0] },
    operations: {
      modify: { edits: true, message: '保存成功' },
      ...same(['editAndCheck', 'check', 'batchCheck'], audit),
      unCheck: { from: { billState: 1, billReState: [0, 2, undefined] }, set: { billState: 0 } },
      reCheck: { from: { billState: 1, billReState: 0 }, set: { billReState: 1 } },
      unReCheck: { from: { billReState: 1 }, set: { billReState: 0 } },
      submitStoreBill: { edits: true, set: { progress: '1', viewState: '1' } },
      unSubmitStoreBill: { from: { progress: '1' }, set: { progress: '0', viewState: '0' } },
      agreedBill: {
        from: { viewState: '1' },
        set: { progress: '-2', viewState: '0' },
        message: '审批已通过',
      },
      refuseBill: refuseApproval,
      weighBill: { edits: true, set: { weightState: 1 } },
      unWeighBill: { from: { weightState: [1, 2] }, set: { weightState: 0 } },
      endWeighBill: { from: { weightState: 2 }, set: { weightState: 3 } },
    },
  },
  cld: {
    preset: { billStateFlag: '4', billReState: '0' },
    state: { field: 'billStateFlag', audited: '3', open: ['4', '2'] },
    operations: {
      modify: { edits: true, message: '保存成功' },
      submitBill: { edits: true, set: { billStateFlag: '1' } },
      returnBill: { from: { billStateFlag: '1' }, set: { billStateFlag: '2' } },
      ...same(['editAndCheck', 'examineBill', 'batchCheck'], {
        from: { billStateFlag: ['4', '1', '2'] },
        set: { billStateFlag: '3' },
        message: '审核成功',
      }),
      ...afterAudit('0', '1'),
      ...same(['copy', 'copyBill'], (call) => copyBill(call, call.resource, call.bill).id),
    },
  },
}

/** Renames the state fields for families with names of their own. */
export function renameStates(
  { preset, operations }: FamilyStates,
  { stateNames: names = {}, tells = [] }: Partial<Pick<BillResource, 'stateNames' | 'tells'>>,
): Pick<FamilyStates, 'preset' | 'operations'> {
  const rename = (fields: Fields = {}) =>
    Object.fromEntries(Object.entries(fields).map(([name, held]) => [names[name] ?? name, held]))
  const renamed = (operation: Operation): Operation =>
    typeof operation === 'function'
      ? operation
      : { ...operation, from: rename(operation.from), set: rename(operation.set) }
  return {
    preset: rename(Object.assign({}, preset, ...tells.map((part) => stateParts[part]))),
    operations: Object.fromEntries(Object.entries(operations).map(([m, step]) => [m, renamed(step)])),
  }
}

function stateOf({ server, stateNames }: BillResource, bill: Bill) {
  const { field, audited, open } = billStates[server].state
  const state = bill[stateNames[field] ?? field]
  return { isAudited: state === audited, isOpen: open.includes(state) }
}

export const isAudited = (resource: BillResource, bill: Bill): boolean => stateOf(resource, bill).isAudited

const isAtScale = ({ weightState }: Bill) => ['1', '2'].includes(String(weightState))

/** Whether a bill can be deleted and its pictures changed. An approval doesn't prevent either. */
export const isUnlocked = (resource: BillResource, bill: Bill): boolean =>
  stateOf(resource, bill).isOpen && (!isAtScale(bill) || resource.atScale !== undefined)

/** Whether a bill can be audited: it is neither at the scale nor in approval. */
export const isAtRest = ({ atScale }: BillResource, bill: Bill): boolean =>
  (!isAtScale(bill) || atScale === 'anything') && !isInApproval(bill)

/** Whether a bill can be edited. An approved bill can't: it waits for its audit unchanged. */
export function isOpen(resource: BillResource, bill: Bill, world: World): boolean {
  const { editedInApproval } = resource
  const isFree = editedInApproval !== undefined && world.rights[editedInApproval] && bill.viewState === '1'
  return isUnlocked(resource, bill) && (isFree || !(isInApproval(bill) || bill.progress === '-2'))
}

/** Approvers may write the memo, in families where they might also edit the bill. */
export const takesMemo = ({ editedInApproval }: BillResource, bill: Bill): boolean =>
  editedInApproval !== undefined && isInApproval(bill) && bill.viewState === '1'

export const stateChanged = () => new Refusal('单据状态已改变，请刷新后再操作', '1')

import type { BillResource, Operation, Step } from './bill'
import { copyBill } from './billStore'
import type { Bill, Fields, Server } from './types'

interface FamilyStates {
  preset: Fields
  /** The field, and its value, that tells an audited bill. */
  audited: [field: string, value: unknown]
  operations: Record<string, Operation>
}

export const same = (names: string[], operation: Operation): Record<string, Operation> =>
  Object.fromEntries(names.map((name) => [name, operation]))

/** Makes a copy, and doesn't say which. */
export const copySilently: Operation = (call) => {
  copyBill(call, call.resource, call.bill)
  return { message: '复制成功' }
}

/** What an audited cloud bill goes through, by the two values of its second check: texts, or numbers. */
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

/** The audit of the on-premises server. */
export const audit: Step = { from: { billState: 0 }, set: { billState: 1 }, message: '审核成功' }

/** The states through which the bills of either kind of server go, and the operations that move them. */
export const billStates: Record<Server, FamilyStates> = {
  j4: {
    preset: {
      billState: 0,
      billReState: 0,
      weightState: 0,
      progress: '-1',
      viewState: '0',
      autoType: 1,
    },
    audited: ['billState', 1],
    operations: {
      modify: { from: { billState: 0 }, message: '保存成功' },
      ...same(['editAndCheck', 'check', 'batchCheck'], audit),
      unCheck: { from: { billState: 1, billReState: 0 }, set: { billState: 0 } },
      reCheck: { from: { billState: 1, billReState: 0 }, set: { billReState: 1 } },
      unReCheck: { from: { billReState: 1 }, set: { billReState: 0 } },
      submitStoreBill: { from: { billState: 0 }, set: { progress: '1', viewState: '1' } },
      unSubmitStoreBill: { from: { progress: '1' }, set: { progress: '0', viewState: '0' } },
      agreedBill: { from: { progress: '1' }, set: { progress: '-2', viewState: '0' } },
      refuseBill: { from: { progress: '1' }, set: { progress: '-3', viewState: '0' } },
      weighBill: { from: { billState: 0, weightState: [0, 3] }, set: { weightState: 1 } },
      unWeighBill: { from: { weightState: [1, 2] }, set: { weightState: 0 } },
      endWeighBill: { from: { weightState: [1, 2] }, set: { weightState: 3 } },
    },
  },
  cld: {
    preset: { billStateFlag: '4', billReState: '0' },
    audited: ['billStateFlag', '3'],
    operations: {
      modify: { from: { billStateFlag: ['4', '2'] }, message: '保存成功' },
      submitBill: { from: { billStateFlag: ['4', '2'] }, set: { billStateFlag: '1' } },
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

/** The same states under a family's own names for the fields. */
export function renameStates(
  { preset, audited: [field, value], operations }: FamilyStates,
  names: Partial<Record<string, string>>,
): FamilyStates {
  const rename = (fields: Fields = {}) =>
    Object.fromEntries(Object.entries(fields).map(([name, held]) => [names[name] ?? name, held]))
  const renamed = (operation: Operation): Operation =>
    typeof operation === 'function'
      ? operation
      : { ...operation, from: rename(operation.from), set: rename(operation.set) }
  return {
    preset: rename(preset),
    audited: [names[field] ?? field, value],
    operations: Object.fromEntries(Object.entries(operations).map(([m, step]) => [m, renamed(step)])),
  }
}

export function isAudited({ server, stateNames }: BillResource, bill: Bill): boolean {
  const [field, value] = billStates[server].audited
  return bill[stateNames[field] ?? field] === value
}

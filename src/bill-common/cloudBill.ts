import type { PermissionMap } from '@/core/pure/permissions'
import { $qyStateMiddleware } from '@/core/pure/states'
import type { StateKey } from '@/core/pure/stateTables'
import { store } from '@/core/state/store'

export interface Named {
  id?: string
  name?: string
}

/** What the headers of the cloud server's bills have in common. */
export interface CloudHeader {
  id?: string
  sysbillCode?: string
  billStateFlag?: string
  billReState?: string
  weightState?: string
  rdcDTO?: Named
  businessTypeDTO?: Named
  /** Times are in milliseconds. */
  businessDate?: number
  billMemo?: string
  busUser?: Named
  billEmp?: string
  billDate?: number
  checkEmp?: string
  checkDate?: number
  /** The user has agreed to what the server asked at the audit. */
  hasNoticed?: boolean
}

const { stateIs, getStateName } = $qyStateMiddleware

/** Whether a bill is in one of the states: `isAt('unSubmit', 'returned')(header)`. */
export const isAt =
  (...keys: StateKey<'stateCld'>[]) =>
  ({ billStateFlag }: CloudHeader): boolean =>
    stateIs('stateCld')(keys)(billStateFlag)

export const isRechecked = ({ billReState }: CloudHeader): boolean =>
  stateIs('reState')('rechecked')(billReState)

/** The audit is done, and nobody has checked it again yet. */
export const isCheckedOnce = (header: CloudHeader): boolean =>
  isAt('checked')(header) && stateIs('reState')('unRecheck')(header.billReState)

export const isBeingWeighed = ({ weightState }: CloudHeader): boolean =>
  stateIs('weightStateCld')(['waitWeight', 'weighting'])(weightState)

export const isWeighingAtRest = ({ weightState }: CloudHeader): boolean =>
  stateIs('weightStateCld')(['unWeight', 'hasWeight'])(weightState)

/** The labels at the head of the bill. */
export const stateLabels = ({ weightState, billStateFlag }: CloudHeader) => [
  getStateName('weightStateCld')(weightState ?? ''),
  getStateName('stateCld')(billStateFlag ?? ''),
]

export interface RightsAnswer {
  functionMapData?: PermissionMap[]
}

/** An open bill brings its own rights, which replace those of its type; a new one adds to them. */
export function takeBillRights({ functionMapData = [] }: RightsAnswer, isNew = false): void {
  const [billAuth = {}] = functionMapData
  if (isNew) store.EXTEND_AUTH({ billAuth })
  else store.RESET_BILL_AUTH(billAuth)
}

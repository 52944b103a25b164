import { compareDate, h2ms, setDateTime, thisMoment } from '@/core/pure/dates'
import { $qyStateMiddleware } from '@/core/pure/states'
import type { StateKey } from '@/core/pure/stateTables'
import { store } from '@/core/state/store'
import { $qyToast } from '@/ui/messages'
import type { Named } from '../family'

/** The header fields that the cloud server's bills share. */
export interface CloudHeader {
  id?: string
  sysbillCode?: string
  billStateFlag?: string
  /** Some kinds of bills send a number. */
  billReState?: string | number
  weightState?: string
  rdcDTO?: Named
  businessTypeDTO?: Named
  /** In milliseconds, like all times here. */
  businessDate?: number
  billMemo?: string
  busUser?: Named
  billEmp?: string
  billDate?: number
  checkEmp?: string
  checkDate?: number
  billState?: number
  updateIndicator?: string
  /** The number of lines; only sent with lists. */
  detailCount?: number
}

const { stateIs, getStateName } = $qyStateMiddleware

/** Whether a bill is in one of the states: `isAt('unSubmit', 'returned')(header)`. */
export const isAt =
  (...keys: StateKey<'stateCld'>[]) =>
  ({ billStateFlag }: CloudHeader): boolean =>
    stateIs('stateCld')(keys)(billStateFlag)

/** Whether the bill is still being written: not submitted yet, or returned. */
export const isUnsubmitted = isAt('unSubmit', 'returned')

export const isRechecked = ({ billReState }: CloudHeader): boolean =>
  stateIs('reState')('rechecked')(billReState)

/** Whether the bill is audited, but has no second check yet. */
export const isCheckedOnce = (header: CloudHeader): boolean =>
  isAt('checked')(header) && stateIs('reState')('unRecheck')(header.billReState)

export const isBeingWeighed = ({ weightState }: CloudHeader): boolean =>
  stateIs('weightStateCld')(['waitWeight', 'weighting'])(weightState)

/** Returns the label of the second check if there was one, or else of the audit. */
export const auditLabel = (header: CloudHeader) =>
  isRechecked(header) ? '已复审' : getStateName('stateCld')(header.billStateFlag ?? '')

/** Returns the state labels at the top of a bill. */
export const stateLabels = ({ weightState, billStateFlag }: CloudHeader) => [
  getStateName('weightStateCld')(weightState ?? ''),
  getStateName('stateCld')(billStateFlag ?? ''),
]

/** For date rows: refuses a date in a closed accounting period, and tells the user. */
export function acceptsOpenPeriod(time: Date): boolean {
  const { peroidRemind, businessDateStart } = store.systemParamsCld
  const isClosed =
    Number(peroidRemind) !== 0 && compareDate(String(businessDateStart), setDateTime(time), true)
  if (isClosed) void $qyToast.fail('当前选择时间已结转，请重新选择')
  return !isClosed
}

/** The server's parameters for the hours that goods are on their way, by kind of bill. */
export type ArrivalInterval =
  | 'centerPur_arrivalIntervalTime'
  | 'centerApply_arrivalIntervalTime'
  | 'disOut_arrivalIntervalTime'
  | 'saleOut_arrivalIntervalTime'

/** Returns the usual time of arrival: a number of hours after the business date. */
export const arrivalAfter = (businessDate: number, interval: ArrivalInterval): number =>
  businessDate + h2ms(Number(store.systemParamsCld[interval]))

/** Returns the header of a bill that is made on the phone: the user's organisation and name, and the present time. */
export function newCloudHeader(businessTypeDTO: Named) {
  const { loginerId, loginerUserName, loginerShopId, loginerShopName } = store.loginer
  return {
    busUser: { id: loginerId, name: loginerUserName },
    billEmp: '',
    billMemo: '',
    billState: 0,
    businessDate: thisMoment(),
    businessTypeDTO,
    rdcDTO: { id: loginerShopId, name: loginerShopName },
    updateIndicator: 'Append',
  }
}

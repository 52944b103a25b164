import { compareDate, h2ms, setDateTime, thisMoment } from '@/core/pure/dates'
import { $qyStateMiddleware } from '@/core/pure/states'
import type { StateKey } from '@/core/pure/stateTables'
import { store } from '@/core/state/store'
import { $qyToast } from '@/ui/messages'
import type { Named } from '../family'

/** What the headers of the cloud server's bills have in common. */
export interface CloudHeader {
  id?: string
  sysbillCode?: string
  billStateFlag?: string
  /** Some kinds of bills have it as a number. */
  billReState?: string | number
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
  billState?: number
  updateIndicator?: string
  /** How many lines the bill has, in a list. */
  detailCount?: number
}

const { stateIs, getStateName } = $qyStateMiddleware

/** Whether a bill is in one of the states: `isAt('unSubmit', 'returned')(header)`. */
export const isAt =
  (...keys: StateKey<'stateCld'>[]) =>
  ({ billStateFlag }: CloudHeader): boolean =>
    stateIs('stateCld')(keys)(billStateFlag)

/** The bill is still with whoever writes it. */
export const isUnsent = isAt('unSubmit', 'returned')

export const isRechecked = ({ billReState }: CloudHeader): boolean =>
  stateIs('reState')('rechecked')(billReState)

/** The audit is done, and nobody has checked it again yet. */
export const isCheckedOnce = (header: CloudHeader): boolean =>
  isAt('checked')(header) && stateIs('reState')('unRecheck')(header.billReState)

export const isBeingWeighed = ({ weightState }: CloudHeader): boolean =>
  stateIs('weightStateCld')(['waitWeight', 'weighting'])(weightState)

/** The state of the audit, or that the bill has been checked again. */
export const auditLabel = (header: CloudHeader) =>
  isRechecked(header) ? '已复审' : getStateName('stateCld')(header.billStateFlag ?? '')

/** The labels at the head of the bill. */
export const stateLabels = ({ weightState, billStateFlag }: CloudHeader) => [
  getStateName('weightStateCld')(weightState ?? ''),
  getStateName('stateCld')(billStateFlag ?? ''),
]

/** For date rows: refuses a time in an accounting period that is closed, and says so. */
export function acceptsOpenPeriod(time: Date): boolean {
  const { peroidRemind, businessDateStart } = store.systemParamsCld
  const isClosed =
    Number(peroidRemind) !== 0 && compareDate(String(businessDateStart), setDateTime(time), true)
  if (isClosed) void $qyToast.fail('当前选择时间已结转，请重新选择')
  return !isClosed
}

/** The parameter of each kind of bill that says how long goods are on their way. */
export type ArrivalInterval =
  | 'centerPur_arrivalIntervalTime'
  | 'centerApply_arrivalIntervalTime'
  | 'disOut_arrivalIntervalTime'
  | 'saleOut_arrivalIntervalTime'

/** Goods arrive that many hours after the business date, unless the user says otherwise. */
export const arrivalAfter = (businessDate: number, interval: ArrivalInterval): number =>
  businessDate + h2ms(Number(store.systemParamsCld[interval]))

/** What a bill begins with that is made on the phone: the user's own organisation, name and time. */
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

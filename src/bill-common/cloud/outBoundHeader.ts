import type { Refusal } from '../actions'
import type { Named } from '../family'
import { dateRow } from '@/ui/rows/rows'
import {
  acceptsOpenPeriod,
  arrivalAfter,
  newCloudHeader,
  type ArrivalInterval,
  type CloudHeader,
} from './cloudBill'

/** The header of a centre's bill for goods that leave it. */
export interface OutBoundHeader extends CloudHeader {
  /** The store or customer that gets the goods. */
  inShopDTO?: Named
  arriveDate?: number
  /** 0: made by hand. */
  createWay?: number
  /** Only sent with lists. */
  sumOutMoneyWithTax?: number
}

export const isHandMade = ({ id, createWay }: OutBoundHeader): boolean => !id || createWay === 0

export function newOutBoundHeader(businessTypeDTO: Named, interval: ArrivalInterval) {
  const { busUser: _nobody, ...header } = newCloudHeader(businessTypeDTO)
  return { ...header, inShopDTO: {}, arriveDate: arrivalAfter(header.businessDate, interval) }
}

/** The rows for both dates, which must not lie in a closed period. A new business date moves the arrival. */
export const outBoundDates = (interval: ArrivalInterval) => ({
  businessDate: dateRow<OutBoundHeader>({
    label: '业务日期',
    field: 'businessDate',
    accepts: acceptsOpenPeriod,
    after: (header) => (header.arriveDate = arrivalAfter(header.businessDate ?? 0, interval)),
  }),
  arriveDate: dateRow<OutBoundHeader>({
    label: '到货日期',
    field: 'arriveDate',
    accepts: acceptsOpenPeriod,
  }),
})

/** Returns what the header needs before lines can be added. */
export const outBoundReasons = (
  { id }: OutBoundHeader,
  noReceiver: string,
  noType?: string | false,
): Refusal<OutBoundHeader>[] => [
  {
    applies: ({ businessDate }) => !businessDate,
    message: '请先选择业务日期!',
    toast: id ? 'fail' : 'top',
  },
  { applies: ({ rdcDTO }) => !rdcDTO?.id, message: '请先选择配送中心!' },
  { applies: ({ inShopDTO }) => !inShopDTO?.id, message: noReceiver },
  ...(noType
    ? [{ applies: ({ businessTypeDTO }: OutBoundHeader) => !businessTypeDTO?.id, message: noType }]
    : []),
]

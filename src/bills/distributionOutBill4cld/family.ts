import { billFamilies } from '@/core/pure/billFamilies'
import { $qyStateMiddleware } from '@/core/pure/states'
import { cloudFigures } from '@/bill-common/cloud/cloudFigures'
import { defineCloudFamily } from '@/bill-common/cloud/cloudFamily'
import type { OutBoundHeader } from '@/bill-common/cloud/outBoundHeader'
import { firstOutHouse, type OutBoundLine } from '@/bill-common/cloud/outBoundLine'
import { pairOf } from '@/bill-common/lines'
import type { BillEditor } from '@/bill-common/useBillEditor'

export interface Header extends OutBoundHeader {
  freight?: number
  /** One at most: the attachment. */
  images?: { url: string }[]
  sortingState?: string
  expressFlag?: boolean
  /** The warehouses that the goods leave, in a list. */
  outStores?: string
}

export interface Line extends OutBoundLine {
  /** The goods are delivered at what they cost. */
  costDispatch?: boolean
  shouldDeliverAmount?: number
  /** What went wrong when the goods were weighed. */
  shortageFlag?: string
  /** 1: scanned. */
  scanFlag?: number
}

export type Bill = BillEditor<Header, Line, 'distributionOutBill4cld'>

export const INTERVAL = 'disOut_arrivalIntervalTime'

const { stateIs } = $qyStateMiddleware

/** The goods are not sorted for the stores yet. */
export const isUnsorted = ({ sortingState }: Header): boolean =>
  stateIs('sortingState')(['unSorting', 'sorting'])(sortingState)

/** Goods that a distribution centre ships from its warehouses into those of a store. */
export const distributionOutBill4cld = defineCloudFamily<Header, Line, 'distributionOutBill4cld'>({
  ...billFamilies.distributionOutBill4cld,
  figures: cloudFigures('distributionOutBill4cld'),
  operations: 'distributionOutBill4cld',
  billRights: 'add',
  houseOf: ({ outHouseDTO, shopHouseDTO }) => pairOf(outHouseDTO, shopHouseDTO),
  isHeld: ({ sortingState }) => stateIs('sortingState')('sorting')(sortingState),
  sentFields: firstOutHouse,
})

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
  /** The attachment: one picture at most. */
  images?: { url: string }[]
  sortingState?: string
  expressFlag?: boolean
  /** The names of the issuing warehouses, for the list. */
  outStores?: string
}

export interface Line extends OutBoundLine {
  /** True: the goods are delivered at cost price. */
  costDispatch?: boolean
  shouldDeliverAmount?: number
  /** The problem that occurred while weighing. */
  shortageFlag?: string
  /** 1: scanned. */
  scanFlag?: number
}

export type Bill = BillEditor<Header, Line, 'distributionOutBill4cld'>

export const INTERVAL = 'disOut_arrivalIntervalTime'

const { stateIs } = $qyStateMiddleware

/** True if the goods are not completely sorted for the stores yet. */
export const isUnsorted = ({ sortingState }: Header): boolean =>
  stateIs('sortingState')(['unSorting', 'sorting'])(sortingState)

/** Goods that a distribution centre ships from its warehouses to those of a store. */
export const distributionOutBill4cld = defineCloudFamily<Header, Line, 'distributionOutBill4cld'>({
  ...billFamilies.distributionOutBill4cld,
  figures: cloudFigures('distributionOutBill4cld'),
  operations: 'distributionOutBill4cld',
  billRights: 'add',
  houseOf: ({ outHouseDTO, shopHouseDTO }) => pairOf(outHouseDTO, shopHouseDTO),
  isHeld: ({ sortingState }) => stateIs('sortingState')('sorting')(sortingState),
  sentFields: firstOutHouse,
})

import { billFamilies } from '@/core/pure/billFamilies'
import { cloudFigures } from '@/bill-common/cloud/cloudFigures'
import { defineCloudFamily } from '@/bill-common/cloud/cloudFamily'
import type { InBoundHeader } from '@/bill-common/cloud/inBoundHeader'
import { firstHouse, houseOf, type InBoundLine } from '@/bill-common/cloud/inBoundLine'
import type { BillEditor } from '@/bill-common/useBillEditor'

export interface Header extends InBoundHeader {
  /** How far the server has dispatched the lines. */
  assignState?: string
  /** The id of the bill that this one was made from. */
  fatherId?: string
}

export interface Line extends InBoundLine {
  noTransMoney?: number
  noTransInTaxesMoney?: number
}

export type Bill = BillEditor<Header, Line, 'stockApplyBill4cld'>

export const INTERVAL = 'centerApply_arrivalIntervalTime'

/** Requisitions of a distribution centre, for one or more of its warehouses. */
export const stockApplyBill4cld = defineCloudFamily<Header, Line, 'stockApplyBill4cld'>({
  ...billFamilies.stockApplyBill4cld,
  figures: cloudFigures('stockApplyBill4cld'),
  operations: 'stockApplyBill4cld',
  houseOf,
  sentFields: firstHouse,
})

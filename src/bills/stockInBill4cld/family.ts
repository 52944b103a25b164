import { billFamilies } from '@/core/pure/billFamilies'
import { store } from '@/core/state/store'
import { cloudFigures } from '@/bill-common/cloud/cloudFigures'
import { defineCloudFamily } from '@/bill-common/cloud/cloudFamily'
import type { Supplier } from '@/bill-common/cloud/cloudLookups'
import type { InBoundHeader } from '@/bill-common/cloud/inBoundHeader'
import { firstHouse, houseOf, type InBoundLine } from '@/bill-common/cloud/inBoundLine'
import type { BillEditor } from '@/bill-common/useBillEditor'

export interface Picture {
  id: string
  url: string
}

export interface Header extends InBoundHeader {
  /** 28: made by hand. */
  createWay?: number
  /** The supplier with its settings, on a stored bill. */
  hsmSupplierDTO?: Supplier
  transMoney?: number | string
  images?: Picture[]
  /** The id of the bill that this one was made from. */
  fatherId?: string
  sumTaxInMoney?: number
}

export interface Line extends InBoundLine {
  noTransMoney?: number
  noTransInTaxesMoney?: number
  transMoney?: number
  inBusPlanAmount?: number
  inPlanPrice?: number
  /** The production date. */
  makeTime?: number
  /** 1: scanned. */
  scanFlag?: number
  /** Set on the original lines of a bill that wasn't made by hand. */
  father?: unknown
  canChangeTaxFlag?: boolean
}

export type Bill = BillEditor<Header, Line, 'stockInBill4cld'>

export const isHandMade = ({ createWay }: Header): boolean => createWay === 28

/** Goods that a distribution centre receives from a supplier, in one or more of its warehouses. */
export const stockInBill4cld = defineCloudFamily<Header, Line, 'stockInBill4cld'>({
  ...billFamilies.stockInBill4cld,
  figures: cloudFigures('stockInBill4cld'),
  operations: 'stockInBill4cld',
  houseOf,

  completeLines(lines, header) {
    if (!header.id || isHandMade(header) || !header.businessTypeDTO) return
    for (const line of lines) if (line.changeType === 'add') line.entryFlag = '3'
  },
  sentFields: (header, lines) => ({
    ...firstHouse(header, lines),
    ...(header.id && { resetFlag: Number(store.systemParamsCld.stockIn_resetBusDate) === 0 }),
  }),
})

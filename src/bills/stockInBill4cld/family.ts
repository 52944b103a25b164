import { billFamilies } from '@/core/pure/billFamilies'
import { store } from '@/core/state/store'
import type { CloudHeader } from '@/bill-common/cloud/cloudBill'
import { defineCloudFamily } from '@/bill-common/cloud/cloudFamily'
import type { Supplier } from '@/bill-common/cloud/cloudLookups'
import type { Named } from '@/bill-common/family'
import type { BillLine } from '@/bill-common/lines'
import type { BillEditor } from '@/bill-common/useBillEditor'

export interface Picture {
  id: string
  url: string
}

export interface CentreInHeader extends CloudHeader {
  /** 28: made by hand. */
  createWay?: number
  supplierDTO?: Supplier
  /** The supplier's settings on a stored bill. */
  hsmSupplierDTO?: Supplier
  transMoney?: number | string
  images?: Picture[]
  /** The bill that this one was made from. */
  fatherId?: string
  sumTaxInMoney?: number
  /** What the audit does with lines that were not scanned. */
  unScanItemFlag?: string
}

export interface CentreInLine extends BillLine {
  inHouseDTO?: Named | null
  busUnitInAmount?: number | string
  inAssistAmount?: number
  assistUnit?: string
  assistUnitFlag?: boolean
  price?: number
  taxPrice?: number
  /** In percent. */
  tax?: number
  noTransMoney?: number
  noTransInTaxesMoney?: number
  inMoney?: number
  inMoneyWithTax?: number
  taxInMoney?: number
  transMoney?: number
  inBusPlanAmount?: number
  inPlanPrice?: number
  parentAmount?: number
  giftFlag?: boolean
  memo?: string
  /** The production date. */
  makeTime?: number
  batchCode?: string
  /** 1: scanned. */
  scanFlag?: number
  /** 3: added to a bill that was not made by hand. */
  entryFlag?: number | string
  /** Set on lines that came with such a bill. */
  father?: unknown
  canChangePriceFlag?: boolean
  canChangeTaxFlag?: boolean
}

export type CentreInBill = BillEditor<CentreInHeader, CentreInLine>

export const houseOf = ({ inHouseDTO }: CentreInLine) => inHouseDTO

export const isHandMade = ({ createWay }: CentreInHeader): boolean => createWay === 28

/** Goods that a distribution centre receives from a supplier, in one or more of its warehouses. */
export const centreIn = defineCloudFamily<CentreInHeader, CentreInLine>({
  ...billFamilies.stockInBill4cld,
  rights: 'stockInBill4cld',
  operations: 'stockInBill4cld',
  houseOf,

  completeLines(lines, header) {
    if (!header.id || isHandMade(header) || !header.businessTypeDTO) return
    for (const line of lines) if (line.changeType === 'add') line.entryFlag = '3'
  },
  sentFields: ({ id }, lines) =>
    id
      ? { resetFlag: Number(store.systemParamsCld.stockIn_resetBusDate) === 0 }
      : { houseDTO: { ...lines[0]?.inHouseDTO } },
})

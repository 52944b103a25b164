import { billFamilies } from '@/core/pure/billFamilies'
import type { TaxMode } from '@/core/pure/cloudLines'
import { isUnsubmitted } from '@/bill-common/cloud/cloudBill'
import { cloudFigures } from '@/bill-common/cloud/cloudFigures'
import { defineCloudFamily } from '@/bill-common/cloud/cloudFamily'
import type { Supplier } from '@/bill-common/cloud/cloudLookups'
import type { InBoundHeader } from '@/bill-common/cloud/inBoundHeader'
import { firstHouse, houseOf, type InBoundLine } from '@/bill-common/cloud/inBoundLine'
import type { Named } from '@/bill-common/family'
import type { BillEditor } from '@/bill-common/useBillEditor'

export interface Header extends InBoundHeader {
  /** 3: made by hand. */
  createWay?: number
  /** How far the order has got on its way to the supplier. On a new order, the value has no meaning. */
  ediSendState?: string | number
  /** "1": an archived bill, which allows no actions. */
  history?: string
  /** The supplier with its settings, on a stored bill. */
  hsmSupplierDTO?: Supplier
  submitEmp?: string
  submitDate?: number
  shopDTO?: Named
  sumTaxInMoney?: number
}

export type Bill = BillEditor<Header, InBoundLine, 'stockOrderBill4cld'>

export const INTERVAL = 'centerPur_arrivalIntervalTime'

export const isHandMade = ({ createWay }: Header): boolean => createWay === 3

/** Goods that a distribution centre orders from a supplier, for one or more of its warehouses. */
export const stockOrderBill4cld = defineCloudFamily<Header, InBoundLine, 'stockOrderBill4cld'>({
  ...billFamilies.stockOrderBill4cld,
  figures: cloudFigures('stockOrderBill4cld'),
  operations: 'stockOrderBill4cld',
  ignoresWeighing: true,
  houseOf,
  isStorable: (header) => isUnsubmitted(header) && header.history !== '1',
  sentFields: firstHouse,
})

/** Returns whether the tax is a share of the money with tax or is added to the net money. */
export const taxMode = (): TaxMode => (stockOrderBill4cld.can('priceInTax') ? 'inTaxes' : 'outTaxes')

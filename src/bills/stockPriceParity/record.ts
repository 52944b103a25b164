import type { Named } from '@/bill-common/family'
import type { InquiryHeader } from '@/bill-common/j4/inquiry/inquiryHeader'
import { pricePair } from '@/bill-common/j4/inquiry/pricePair'
import type { BillLine } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'
import { store } from '@/core/state/store'

/** A supplier's quote for one unit. Suppliers that haven't answered have no price, or 0. */
export interface Quote {
  supplier?: Named | null
  /** With tax. */
  price?: number | string | null
  noTaxPrice?: number | string | null
  /** The tax rate as a fraction. */
  taxes?: number | string | null
}

export interface Header extends InquiryHeader {
  /** The quotation whose prices are compared. */
  quotationDTO?: { id?: string; code?: string; quotationName?: string }
  questionEmployeeDTO?: object
}

/** The line's own quote is the chosen one. Missing values are "". */
export interface Line extends BillLine, Quote {
  preDetailId?: string
  /** The lowest quote for the goods. */
  minSupplier?: Named
  minPrice?: number | string
  minNoTaxPrice?: number | string
  minTaxes?: number | string
  /** The quote of the supplier that is cheapest for all goods together. */
  sumMinSupplier?: Named
  sumMinPrice?: number | string
  sumMinNoTaxPrice?: number | string
  sumMinTaxes?: number | string
  /** All quotes. */
  seller?: Quote[] | null
  bidPriceWithTax?: number | string
  /** The last purchase price, and its change against last year and last month, as fractions. */
  referencePrice?: number
  priceYOY?: number
  priceMOM?: number
}

export type Bill = BillEditor<Header, Line, 'stockPriceParity'>

export const BILL_TYPE = 117

export const { can } = rightsOf('stockPriceParity')

export const isSet = (param: 'sysEnableStockPriceParityApproval' | 'sysStockPriceParitySendEDI') =>
  store.systemParams[param] === 1

export const chosen = pricePair<Line>({ net: 'noTaxPrice', gross: 'price', rate: 'taxes' })

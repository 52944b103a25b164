import type { Named } from '@/bill-common/family'
import type { InquiryHeader } from '@/bill-common/j4/inquiry/inquiryHeader'
import { pricePair } from '@/bill-common/j4/inquiry/pricePair'
import type { BillLine, LineUnit } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

export interface Header extends InquiryHeader {
  /** The id of the requisition that the lines were taken from. */
  fatherId?: string
  fatherCode?: string
  hasReckonCost?: number
}

/** Prices without and with tax, and their rates: the latest, the requested and the final ones. */
export interface Line extends BillLine {
  goodsBigDTO?: Named
  goodsSmallDTO?: Named
  price?: number | string
  priceWithTax?: number | string
  taxes?: number | string
  inquiryPrice?: number | string
  inquiryPriceWithTax?: number | string
  inquiryTaxes?: number | string
  finalPrice?: number | string
  finalPriceWithTax?: number | string
  finalTaxes?: number | string
  /** The highest price that a supplier may quote. */
  bidPriceWithTax?: number | string
  referencePrice?: number
  referencePriceWithTax?: number
  referenceTaxes?: number
  seePrice?: number
  /** The id of the requisition line that this line was made from. */
  preDetailId?: string
}

export type Bill = BillEditor<Header, Line, 'stockQuotation'>

/** Goods as the picker lists them. */
export interface OfferedGoods extends NonNullable<Line['goodsDTO']> {
  unitDTOS?: LineUnit[]
  goodsBigDTO?: Named
  goodsSmallDTO?: Named
}

export const BILL_TYPE = 115

export const { can, isOn } = rightsOf('stockQuotation')

/** True if prices are requested and settled in separate steps. Otherwise the latest prices are typed directly. */
export const pricesInSteps = () => isOn('SysStockQuotationInquiry')

/** True if prices returned by suppliers can still be changed. */
export const mayReprice = () => isOn('SysCanModifyReturnPrice')

export const latest = pricePair<Line>({ net: 'price', gross: 'priceWithTax', rate: 'taxes' })
export const final = pricePair<Line>({
  net: 'finalPrice',
  gross: 'finalPriceWithTax',
  rate: 'finalTaxes',
})
export const inquiry = pricePair<Line>({
  net: 'inquiryPrice',
  gross: 'inquiryPriceWithTax',
  rate: 'inquiryTaxes',
})

import type { Named } from '@/bill-common/family'
import type { InquiryHeader } from '@/bill-common/j4/inquiry/inquiryHeader'
import { pricePair } from '@/bill-common/j4/inquiry/pricePair'
import type { BillLine, LineUnit } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

export interface Header extends InquiryHeader {
  /** The requisition that the lines were taken from. */
  fatherId?: string
  fatherCode?: string
  hasReckonCost?: number
}

/** Prices without and with tax under a rate: the latest ones, those that were asked for, and the final ones. */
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
  /** What a supplier may ask at most. */
  bidPriceWithTax?: number | string
  referencePrice?: number
  referencePriceWithTax?: number
  referenceTaxes?: number
  seePrice?: number
  /** The line of a requisition that this one was made from. */
  preDetailId?: string
}

export type Bill = BillEditor<Header, Line, 'stockQuotation'>

/** Goods as the picker's pages list them. */
export interface OfferedGoods extends NonNullable<Line['goodsDTO']> {
  unitDTOS?: LineUnit[]
  goodsBigDTO?: Named
  goodsSmallDTO?: Named
}

export const BILL_TYPE = 115

export const { can, isOn } = rightsOf('stockQuotation')

/** Prices are asked for and settled in steps of their own; otherwise the latest ones are typed in. */
export const pricesInSteps = () => isOn('SysStockQuotationInquiry')

/** Prices that suppliers have sent back can still be changed. */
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

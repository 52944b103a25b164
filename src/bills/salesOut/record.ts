import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lines/lineRows'
import type { BillLine, House, LineGoods } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** A sale to an outside customer, from a single warehouse. */
export interface Header extends J4Header {
  /** The warehouse that all goods come from. */
  houseDTO?: House
  customerDTO?: Named
  arriveDate?: number
  /** The party that delivers: 2 a third party for the seller, 3 the seller. */
  stockType?: number
  expressFlag?: boolean
  /** Only for orders from another system: their number there, how they are paid, and the recipient. */
  thirdPartyId?: string
  paymentWay?: number
  orderUser?: string
  orderPhone?: string
  orderAddress?: string
}

export interface Line extends BillLine, WeighedLine {
  goodsDTO?: (LineGoods & { styleName?: string }) | null
  busUnitOutAmount?: number | string
  /** The scanned count, until it is saved. */
  scanAmount?: number | string
  /** The amount that the customer ordered, in the line's unit. */
  outOrderAmount?: number
  price?: number
  taxPrice?: number
  /** The tax rate as a fraction. */
  sendTaxes?: number | null
  sendMoney?: number
  sendMoneyWithTax?: number | string
  sendTaxMoney?: number
  /** The cost of the goods, calculated by the server. */
  outMoney?: number
  costPrice?: number
  /** 3: the line was made from a QR code. */
  autoType?: number
  batchCode?: string | null
  memo?: string
  houseDTO?: House
  additional?: {
    assistUnit?: string
    assistUnitAmount?: number | string | null
    /** 1: the amount was counted by scanner. */
    redScan?: number
    /** Kind of farm produce, which affects the tax. */
    cropsSign?: string
  } | null
}

export type Bill = BillEditor<Header, Line, 'salesOutBill'>

export const { can } = rightsOf('salesOutBill')

/** Returns how a bill was made. Without `autoType`, it was made by hand. */
const wayOf = ({ autoType }: Header) => autoType ?? 1

export const isByHand = (header: Header): boolean => wayOf(header) === 1

/** True for orders from another system: their lines can't be changed here. */
export const isForeign = (header: Header): boolean => wayOf(header) === 10

/** True if scanned goods that are new to the bill may be added. */
export const takesCounted = (header: Header): boolean => [1, 6].includes(wayOf(header))

import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lineRows'
import type { BillLine, House, LineGoods } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** What an organisation sells to an outside customer, from one of its warehouses. */
export interface Header extends J4Header {
  /** Where all goods of the bill come from. */
  houseDTO?: House
  customerDTO?: Named
  arriveDate?: number
  /** Who delivers: 2 somebody else for the seller, 3 the seller. */
  stockType?: number
  expressFlag?: boolean
  /** Of orders from another system: their number there, how they are paid, and who gets the goods. */
  thirdPartyId?: string
  paymentWay?: number
  orderUser?: string
  orderPhone?: string
  orderAddress?: string
}

export interface Line extends BillLine, WeighedLine {
  goodsDTO?: (LineGoods & { styleName?: string }) | null
  busUnitOutAmount?: number | string
  /** What is being counted with the handheld's scanner. */
  scanAmount?: number | string
  /** What the customer has ordered, in the line's unit. */
  outOrderAmount?: number
  price?: number
  taxPrice?: number
  /** The rate as a fraction. */
  sendTaxes?: number | null
  sendMoney?: number
  sendMoneyWithTax?: number | string
  sendTaxMoney?: number
  /** What the goods have cost the seller, as the server knows it. */
  outMoney?: number
  costPrice?: number
  /** 3: the line was made of a QR code. */
  autoType?: number
  batchCode?: string | null
  memo?: string
  houseDTO?: House
  additional?: {
    assistUnit?: string
    assistUnitAmount?: number | string | null
    /** 1: the amount was counted by scanner. */
    redScan?: number
    /** Whether the goods come from a farm, which some taxes depend on. */
    cropsSign?: string
  } | null
}

export type Bill = BillEditor<Header, Line, 'salesOutBill'>

export const { can } = rightsOf('salesOutBill')

/** How a bill was made: by hand without a value. */
const wayOf = ({ autoType }: Header) => autoType ?? 1

export const isByHand = (header: Header): boolean => wayOf(header) === 1

/** Orders from another system: their lines are not changed here. */
export const isForeign = (header: Header): boolean => wayOf(header) === 10

/** Whether counted goods may be added to those that the bill has. */
export const takesCounted = (header: Header): boolean => [1, 6].includes(wayOf(header))

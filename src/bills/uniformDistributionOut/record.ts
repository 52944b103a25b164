import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lines/lineRows'
import { pairOf, type BillLine, type House, type LineGoods } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** A shipment of a distribution centre to one of its stores. */
export interface Header extends J4Header {
  /** The distribution centre. */
  rdcDTO?: Named
  inShopDTO?: Named
  arriveDate?: number
  expressFlag?: boolean
  /** "1": the bill supplements an earlier one. */
  openSupplement?: string
  freight?: number | string
  /** The number of packages. */
  pieceAmount?: number | string
  houseDTO?: House | null
}

export interface Line extends BillLine, WeighedLine {
  goodsDTO?: (LineGoods & { styleName?: string }) | null
  /** `outHouseDTO` is the centre's warehouse, `shopHouseDTO` the store's receiving warehouse. */
  outHouseDTO?: House | null
  shopHouseDTO?: House | null
  busUnitOutAmount?: number | string
  /** The scanned count, until it is saved. */
  scanAmount?: number | string
  /** The ordered amount, in the line's unit and in the second unit of the goods. */
  outOrderAmount?: number
  assistUnitOrderAmount?: number
  price?: number
  taxPrice?: number
  /** The tax rate as a fraction. */
  sendTaxes?: number
  sendMoney?: number
  sendMoneyWithTax?: number
  sendTaxMoney?: number
  costPrice?: number
  outMoney?: number
  /** 3: the line was made from a QR code. */
  autoType?: number
  batchCode?: string | null
  productDate?: number | null
  memo?: string
  additional?: { assistUnit?: string; assistUnitAmount?: number | string | null; redScan?: number } | null
}

export type Bill = BillEditor<Header, Line, 'distributionOutBill'>

export const { can, isOn } = rightsOf('distributionOutBill')

/** The label before the names of the two warehouses. */
export const houseLabel = '出库仓库：'

/** Lines are grouped by the pair of their two warehouses. */
export const houseOf = ({ outHouseDTO, shopHouseDTO }: Line) => pairOf(outHouseDTO, shopHouseDTO)

const isNot = (way: number) => (other: number) => other !== way
const isOneOf =
  (...ways: number[]) =>
  (way: number) =>
    ways.includes(way)

/** The edits that a bill allows, by `autoType`: 1 is made by hand, the others by the server, and mostly fixed. */
const allowed = {
  /** Changing centre, store, dates, type and urgency. */
  header: isOneOf(1),
  /** Adding goods by hand or by scanner, even for other warehouses of the store. */
  lines: isOneOf(1, 6),
  /** Adding goods from other warehouses of the centre. */
  outHouses: isOneOf(1),
  /** Scanning codes in the line search. */
  searchScans: isNot(9),
  /** Taking over the amount of a QR code there, not just its batch. */
  scannedAmounts: isNot(0),
  /** Changing units even where the server limits that. */
  limitedUnits: isOneOf(1, 6, 13),
}

export const allows = ({ autoType }: Header, what: keyof typeof allowed): boolean =>
  allowed[what](autoType ?? 1)

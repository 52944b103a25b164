import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lineRows'
import { pairOf, type BillLine, type House, type LineGoods } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** What a distribution centre ships to one of its stores. */
export interface Header extends J4Header {
  /** The centre. */
  rdcDTO?: Named
  inShopDTO?: Named
  arriveDate?: number
  expressFlag?: boolean
  /** "1": the bill makes up for what an earlier one lacked. */
  openSupplement?: string
  freight?: number | string
  /** How many packages travel. */
  pieceAmount?: number | string
  houseDTO?: House | null
}

export interface Line extends BillLine, WeighedLine {
  goodsDTO?: (LineGoods & { styleName?: string }) | null
  /** One of the centre's warehouses, and the one of the store that takes the goods in. */
  outHouseDTO?: House | null
  shopHouseDTO?: House | null
  busUnitOutAmount?: number | string
  /** What is being counted with the handheld's scanner. */
  scanAmount?: number | string
  /** What the store has ordered, in the line's unit, and in the goods' second one. */
  outOrderAmount?: number
  assistUnitOrderAmount?: number
  price?: number
  taxPrice?: number
  /** The rate as a fraction. */
  sendTaxes?: number
  sendMoney?: number
  sendMoneyWithTax?: number
  sendTaxMoney?: number
  costPrice?: number
  outMoney?: number
  /** 3: the line was made of a QR code. */
  autoType?: number
  batchCode?: string | null
  productDate?: number | null
  memo?: string
  additional?: { assistUnit?: string; assistUnitAmount?: number | string | null; redScan?: number } | null
}

export type Bill = BillEditor<Header, Line, 'distributionOutBill'>

export const { can, isOn } = rightsOf('distributionOutBill')

/** Stands before the names of two warehouses. */
export const houseLabel = '出库仓库：'

/** Lines stand in the bill by the two warehouses that they belong to. */
export const houseOf = ({ outHouseDTO, shopHouseDTO }: Line) => pairOf(outHouseDTO, shopHouseDTO)

const isNot = (way: number) => (other: number) => other !== way
const isOneOf =
  (...ways: number[]) =>
  (way: number) =>
    ways.includes(way)

/**
 * Bills that the server has made keep most of their content. What may be done, by `autoType`: 1 is a bill
 * made by hand.
 */
const allowed = {
  /** Centre, store, dates, type and urgency are chosen. */
  header: isOneOf(1),
  /** Goods are added, picked or counted, also to further warehouses of the store. */
  lines: isOneOf(1, 6),
  /** They come from further warehouses of the centre. */
  outHouses: isOneOf(1),
  /** Codes are scanned in the line search. */
  searchScans: isNot(9),
  /** A QR code sets an amount there, and not only the batch. */
  scannedAmounts: isNot(0),
  /** Units are changed although the server limits that. */
  limitedUnits: isOneOf(1, 6, 13),
}

export const allows = ({ autoType }: Header, what: keyof typeof allowed): boolean =>
  allowed[what](autoType ?? 1)

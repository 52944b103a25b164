import type { Named } from '@/bill-common/family'
import { closedTo, type J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lines/lineRows'
import type { BillLine, House, LineUnit } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** A processing bill: what an organisation has made, and from which materials. */
export interface Header extends J4Header {
  /** The warehouse that receives the finished goods. */
  inHouseDTO?: House
  /** The warehouse that supplies the materials. */
  outHouseDTO?: House
}

interface AssistCounted {
  assistUnit?: string
  assistUnitAmount?: number | string | null
}

/** Fields of both finished goods and materials. */
interface CarLine extends BillLine, WeighedLine, AssistCounted {
  /** A string while it is typed on a keypad. */
  factCount?: number | string
  price?: number
  factMoney?: number
  planCount?: number
  planMoney?: number
  memo?: string
}

/** A material used for finished goods. */
export interface MaterialLine extends CarLine {
  /** How much of the material one unit of the finished goods needs, unrounded. */
  crude?: number
  /** The amount that the output needs by `crude`. */
  theoryCount?: number
  theoryMoney?: number
  /** The price of one unit, unrounded. */
  referencePrice?: number
  bomDTO?: Named | null
}

/** A recipe. If the user has just chosen it, it comes with its materials and its unit. */
export interface Bom extends Named {
  /** True: the materials may not be changed. */
  lockFlag?: boolean
  bomDetail?: readonly MaterialLine[] | null
  unitDTO?: LineUnit | null
}

/** Finished goods with their materials. */
export interface Line extends CarLine {
  tax?: number
  taxInMoney?: number
  /** Calculated by the server. Typing changes only `factMoney` and `taxInMoney`. */
  sumMoney?: number
  processingFee?: number
  pieceMoney?: number
  teamDTO?: Named | null
  produceDate?: number
  assistUnitPlanAmount?: number
  bomDTO?: Bom | null
  bomDetail?: MaterialLine[] | null
}

export type Bill = BillEditor<Header, Line, 'carBill'>

export const { can, isOn } = rightsOf('carBill')

export const isAudited = ({ billState }: Header): boolean => billState === 1

/** Closes the materials page, even on a new bill. */
export const isClosed = closedTo(can)

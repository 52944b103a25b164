import type { Named } from '@/bill-common/family'
import { isOpen, type J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lineRows'
import type { BillLine, House, LineUnit } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** What an organisation has made, and what went into it. */
export interface Header extends J4Header {
  /** The warehouse that takes in the finished goods. */
  inHouseDTO?: House
  /** The one that gives the materials. */
  outHouseDTO?: House
}

interface AssistCounted {
  assistUnit?: string
  assistUnitAmount?: number | string | null
}

/** What the lines of both levels have. */
interface CarLine extends BillLine, WeighedLine, AssistCounted {
  /** Text while it is typed on a keypad. */
  factCount?: number | string
  price?: number
  factMoney?: number
  planCount?: number
  planMoney?: number
  memo?: string
}

/** Materials that went into a finished line. */
export interface MaterialLine extends CarLine {
  /** How much of it one unit of the finished goods takes. It has all its decimals. */
  crude?: number
  /** What the output takes by that. */
  theoryCount?: number
  theoryMoney?: number
  /** The price of one unit, with all its decimals. */
  referencePrice?: number
  bomDTO?: Named | null
}

/** How goods are made; one that was chosen here has its materials and its unit with it. */
export interface Bom extends Named {
  /** The materials may not be changed. */
  lockFlag?: boolean
  bomDetail?: readonly MaterialLine[] | null
  unitDTO?: LineUnit | null
}

/** Finished goods with what went into them. */
export interface Line extends CarLine {
  tax?: number
  taxInMoney?: number
  /** The server's: typing changes `factMoney` and `taxInMoney` only. */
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

/** Closes stored bills, and on new ones too what lies over the screen: line search and materials. */
export const isClosed = (header: Header): boolean => !can('save') || !isOpen(header)

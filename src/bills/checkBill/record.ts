import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lineRows'
import type { BillLine, House, LineUnit } from '@/bill-common/lines'
import type { Photo } from '@/bill-common/photos/photos'
import type { HeldBom } from '@/bill-common/recipes/boms'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** A count of what a warehouse holds. */
export interface Header extends J4Header {
  /** `isCheckItem` "1": other goods in stock can join the bill. `hasCheckAmount` "1": nobody counts more than the books say. */
  houseDTO?: House & { isCheckItem?: string; hasCheckAmount?: string }
  /** The plan that says what is counted; empty for a bill of picked goods. */
  planId?: string
  planName?: string
  /** One line for each goods; otherwise one for each batch. */
  hasSumBatch?: boolean
  /** The products that were counted by their recipe. */
  billBom?: HeldBom[]
  /** Of a new bill, whose lines the server makes. */
  planDTO?: Named | null
  /** The same as `hasSumBatch`; 1 until the user has chosen. */
  batchType?: boolean | 1
  batchTypeName?: string
  unCheckZero?: boolean
}

/** Goods are counted in up to two units at once: what is there is the sum of both. */
export interface Line extends BillLine, Omit<WeighedLine, 'images'> {
  /** The unit of the books; on a bill by plan, that of the plan. */
  goodsBusUnit?: LineUnit | null
  goodsCheckUnit?: LineUnit | null
  busUnitAmount?: number | string | null
  checkUnitAmount?: number | string | null
  /** What the books say, in their unit, and so does the difference. */
  accountAmount?: number
  accountMoney?: number
  diffAmount?: number
  checkMoney?: number
  checkInOutMoney?: number
  assistUnit?: string
  assistUnitAmount?: number | string | null
  batchCode?: string | null
  /** "1": the stock follows the count. */
  synStock?: string
  refuseReasonDTO?: Named
  memo?: string
  images?: Photo[] | null
}

export type Bill = BillEditor<Header, Line, 'shopCheckBill'>

export const { can, isOn } = rightsOf('shopCheckBill')

/** The two fields that hold a count, with the unit of each. */
export const unitOf = { busUnitAmount: 'goodsBusUnit', checkUnitAmount: 'goodsCheckUnit' } as const
export type CountField = keyof typeof unitOf

/** The units of a plan stand side by side, and the books' comes first. */
export const isInColumns = ({ planId }: Header): boolean => Boolean(planId) && isOn('showUnit2column')

/** Where both units are the same one, only the second amount is typed. */
export const hasOneUnit = ({ goodsBusUnit, goodsCheckUnit }: Line): boolean =>
  Boolean(goodsBusUnit) && goodsBusUnit?.id === goodsCheckUnit?.id

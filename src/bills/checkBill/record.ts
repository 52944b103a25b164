import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lines/lineRows'
import type { BillLine, House, LineUnit } from '@/bill-common/lines'
import type { Photo } from '@/bill-common/photos/photos'
import type { HeldBom } from '@/bill-common/recipes/boms'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** A stocktake of a warehouse. */
export interface Header extends J4Header {
  /**
   * `isCheckItem` "1": other goods in stock can join the bill. `hasCheckAmount` "1": counts may not exceed the book
   * amounts.
   */
  houseDTO?: House & { isCheckItem?: string; hasCheckAmount?: string }
  /** The plan that lists the goods to count; empty if the user has picked them. */
  planId?: string
  planName?: string
  /** True: one line for all batches of the same goods. False: one line for each batch. */
  hasSumBatch?: boolean
  /** The products that were counted by their recipe. */
  billBom?: HeldBom[]
  /** The chosen plan, on new bills only. */
  planDTO?: Named | null
  /** The value for `hasSumBatch` on new bills; 1 until the user has chosen. */
  batchType?: boolean | 1
  batchTypeName?: string
  unCheckZero?: boolean
}

/** Goods can be counted in two units at once; the total is the sum of both. */
export interface Line extends BillLine, Omit<WeighedLine, 'images'> {
  /** The unit of the books; on a bill by plan, the plan's unit. */
  goodsBusUnit?: LineUnit | null
  goodsCheckUnit?: LineUnit | null
  busUnitAmount?: number | string | null
  checkUnitAmount?: number | string | null
  /** The book amount in the books' unit. `diffAmount` uses the same unit. */
  accountAmount?: number
  accountMoney?: number
  diffAmount?: number
  checkMoney?: number
  checkInOutMoney?: number
  assistUnit?: string
  assistUnitAmount?: number | string | null
  batchCode?: string | null
  /** "1": the count updates the stock. */
  synStock?: string
  refuseReasonDTO?: Named
  memo?: string
  images?: Photo[] | null
}

export type Bill = BillEditor<Header, Line, 'shopCheckBill'>

export const { can, isOn } = rightsOf('shopCheckBill')

/** The two fields for counts, with the field of each one's unit. */
export const unitOf = { busUnitAmount: 'goodsBusUnit', checkUnitAmount: 'goodsCheckUnit' } as const
export type CountField = keyof typeof unitOf

/** True if the two units of a plan are shown side by side, the books' unit first. */
export const isInColumns = ({ planId }: Header): boolean => Boolean(planId) && isOn('showUnit2column')

/** True if both units are the same. Only `checkUnitAmount` is typed then. */
export const hasOneUnit = ({ goodsBusUnit, goodsCheckUnit }: Line): boolean =>
  Boolean(goodsBusUnit) && goodsBusUnit?.id === goodsCheckUnit?.id

import type { Named } from '@/bill-common/family'
import type { ReturnHeader, ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** Goods of a direct delivery that go back to their supplier. */
export interface Header extends ReturnHeader {
  accountDTO?: Named
  difference?: unknown
}

export interface Line extends ReturnLine {
  /** 0 on a removed line: the server wants to know it so. */
  busUnitAmount?: number
  productDate?: number
  /** Its place among the lines that a receipt was returned with. */
  num?: number
}

export type Bill = BillEditor<Header, Line, 'shopDirectRtnBill'>

export const { can } = rightsOf('shopDirectRtnBill')

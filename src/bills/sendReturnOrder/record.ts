import type { Named } from '@/bill-common/family'
import type { ReturnHeader, ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** Returns of directly delivered goods to their supplier. */
export interface Header extends ReturnHeader {
  accountDTO?: Named
  difference?: unknown
}

export interface Line extends ReturnLine {
  /** 0 on a deleted line: the server requires it. */
  busUnitAmount?: number
  productDate?: number
  /** The position among the lines taken from a receipt. */
  num?: number
}

export type Bill = BillEditor<Header, Line, 'shopDirectRtnBill'>

export const { can } = rightsOf('shopDirectRtnBill')

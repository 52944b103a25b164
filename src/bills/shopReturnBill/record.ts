import type { BillFunction } from '@/core/pure/permissionTables'
import type { Named } from '@/bill-common/family'
import type { ReturnHeader, ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** Goods that an organisation sends back to their supplier. */
export interface Header extends ReturnHeader {
  /** The purchaser. */
  stockEmpDTO?: Named
  /** 0 for itself, 1 delivered to a store at once, 2 sold on. */
  stockType?: number
  assignState?: number
}

export type Bill = BillEditor<Header, ReturnLine, 'shopReturnBill'>

export const { can } = rightsOf('shopReturnBill')
export type Right = BillFunction<'shopReturnBill'>

/** Whether the user may see a figure. What goods that are sold on cost is no secret. */
export const sees = ({ stockType }: Header, right: Right): boolean => stockType === 2 || can(right)

/** Made in another system: what goes back, and to whom, is settled there. */
export const isForeign = ({ autoType }: Header): boolean => autoType === 10

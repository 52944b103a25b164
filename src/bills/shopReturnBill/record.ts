import type { BillFunction } from '@/core/pure/permissionTables'
import type { Named } from '@/bill-common/family'
import type { ReturnHeader, ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** Goods that an organisation sends back to their supplier. */
export interface Header extends ReturnHeader {
  /** The purchaser. */
  stockEmpDTO?: Named
  /** The purpose of the purchase: 0 own use, 1 delivery straight to a store, 2 resale. */
  stockType?: number
  assignState?: number
}

export type Bill = BillEditor<Header, ReturnLine, 'shopReturnBill'>

const { can } = rightsOf('shopReturnBill')
export type Right = BillFunction<'shopReturnBill'>

/** True if the user may see a figure. On goods that are sold on (`stockType` 2), everyone may. */
export const sees = ({ stockType }: Header, right: Right): boolean => stockType === 2 || can(right)

/** True for returns made by another system, which decides on their goods and supplier. */
export const isForeign = ({ autoType }: Header): boolean => autoType === 10

import type { Named } from '@/bill-common/family'
import type { ReturnHeader, ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** A store's return to its distribution centre. */
export interface Header extends ReturnHeader {
  /** The centre's department that receives the goods. Only one customer uses it. */
  departmentDTO?: Named
}

export type Bill = BillEditor<Header, ReturnLine, 'uniformDistributionRtnBill'>

export const { can } = rightsOf('uniformDistributionRtnBill')

import type { Named } from '@/bill-common/family'
import type { ReturnHeader, ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** What a store sends back to its distribution centre. */
export interface Header extends ReturnHeader {
  /** The centre's department that takes the goods; one customer has them. */
  departmentDTO?: Named
}

export type Bill = BillEditor<Header, ReturnLine, 'uniformDistributionRtnBill'>

export const { can } = rightsOf('uniformDistributionRtnBill')

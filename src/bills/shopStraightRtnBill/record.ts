import type { ReturnHeader, ReturnLine } from '@/bill-common/j4/returns/returnLine'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** A store's return of goods that their supplier had delivered through the centre. */
export type Bill = BillEditor<ReturnHeader, ReturnLine, 'shopStraightRtnBill'>

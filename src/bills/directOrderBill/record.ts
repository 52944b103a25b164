import type { J4Header } from '@/bill-common/j4/j4Header'
import type { OrderedLine, SupplierOrder } from '@/bill-common/j4/orders/supplierOrder'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** A store's order for goods that the supplier delivers to the store itself. */
export interface Header extends J4Header, SupplierOrder {
  /** Delivery details reported by the supplier. */
  expressProvider?: string
  expressNo?: string
  deliveryDescribe?: string
  openSupplement?: string
}

export type Bill = BillEditor<Header, OrderedLine, 'directOrderBill'>

export const BILL_TYPE = 13

export const { can, isOn } = rightsOf('directOrderBill')

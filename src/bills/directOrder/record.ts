import type { FreightFigures } from '@/bill-common/j4/receipts/freight'
import type { ReceiptHeader, ReceiptLine } from '@/bill-common/j4/receipts/receipt'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** Receipts of goods that a supplier delivers for a store by way of the distribution centre. */
export type Header = ReceiptHeader

export interface Line extends ReceiptLine, FreightFigures {
  additional?:
    | (ReceiptLine['additional'] & {
        /** Whether the goods were returned: "0" no, "1" all, "2" some. */
        rtnState?: string
      })
    | null
}

export type Bill = BillEditor<Header, Line, 'shopStraightInBill'>

export const { can, isOn } = rightsOf('shopStraightInBill')

export const returnStates = ['未退货', '已退货', '部分退货']

import type { ReceiptHeader, ReceiptLine } from '@/bill-common/j4/receipts/receipt'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** Receipts of goods that a supplier has delivered straight to a store. */
export interface Header extends ReceiptHeader {
  /** 3: the supplier has reported the delivery. */
  ediSendState?: number
  /** "0": the supplier's prices can be accepted; "1": they can be refused. */
  ediPriceFlag?: string
}

export interface Line extends ReceiptLine {
  ediDeliveryAmount?: number
  ediDeliveryPrice?: number
  ediDeliveryMoneyWithTaxes?: number
  /** In percent. */
  ediDeliveryTaxes?: number
  additional?:
    | (ReceiptLine['additional'] & {
        /** How farm produce is taxed: "0" and "2" with the tax included in the money, "1" on top of it. */
        cropsSign?: string
      })
    | null
}

export type Bill = BillEditor<Header, Line, 'shopDirectInBill'>

export const { can, isOn } = rightsOf('shopDirectInBill')

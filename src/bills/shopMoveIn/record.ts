import { inEdition } from '@/bill-common/editions'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { BillLine } from '@/bill-common/lines'
import type { BillEditor } from '@/bill-common/useBillEditor'
import type { TransferSides } from '@/bill-common/j4/transfers/sides'

/** The receipt of a transfer. The server makes it when the shipment is audited. */
export interface Header extends J4Header, TransferSides {
  freight?: number
  pieceAmount?: number
}

export interface Line extends BillLine {
  busUnitApplyAmount?: number
  busUnitInAmount?: number
  price?: number
  taxPrice?: number
  /** The tax rate as a fraction. */
  taxes?: number
  inMoney?: number
  inMoneyWithTax?: number
  taxInMoney?: number
  memo?: string
  additional?: { assistUnit?: string; assistUnitAmount?: number } | null
}

export type Bill = BillEditor<Header, Line, 'shopMoveInBill'>

export const dateLabel = () => (inEdition('ED_BIRCH') ? '入库日期' : '业务日期')

import { inEdition } from '@/bill-common/editions'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lines/lineRows'
import type { BillLine, LineGoods } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'
import type { TransferSides } from '@/bill-common/j4/transfers/sides'

/** The shipment of a transfer. The server makes it when the application is accepted. */
export interface Header extends J4Header, TransferSides {
  freight?: number | string
  /** The number of packages. */
  pieceAmount?: number | string
}

export interface Line extends BillLine, WeighedLine {
  goodsDTO?: (LineGoods & { styleName?: string }) | null
  busUnitApplyAmount?: number
  busUnitOutAmount?: number | string
  /** The price that the receiver pays for one unit. */
  price?: number
  taxPrice?: number
  sendTaxes?: number
  sendMoney?: number
  sendMoneyWithTax?: number | string
  sendTaxMoney?: number
  /** The sender's cost price, calculated once when the line is read. */
  costPrice?: number
  costTaxPrice?: number
  tax?: number
  outMoney?: number
  outMoneyWithTax?: number
  taxOutMoney?: number
  batchCode?: string | null
  memo?: string
  additional?: { assistUnit?: string; assistUnitAmount?: number | string } | null
}

export type Bill = BillEditor<Header, Line, 'shopMoveOutBill'>

export const { can } = rightsOf('shopMoveOutBill')

export const dateLabel = () => (inEdition('ED_BIRCH') ? '出库日期' : '业务日期')

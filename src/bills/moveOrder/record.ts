import { inEdition } from '@/bill-common/editions'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { BillLine } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'
import type { TransferSides } from '@/bill-common/j4/transfers/sides'

/** An application of one organisation (the "in" side) for goods of another (the "out" side). */
export interface Header extends J4Header, TransferSides {
  /** The decision of the out side; see `moveStates`. */
  moveState?: number
}

export interface Line extends BillLine {
  busUnitAmount?: number | string
  /** The amount that the out side has sent. */
  busUnitOutAmount?: number
  assistUnit?: string
  assistUnitAmount?: number | string
  price?: number
  taxPrice?: number
  /** The tax rate as a fraction. */
  tax?: number
  inMoney?: number
  inMoneyWithTax?: number
  taxInMoney?: number
  memo?: string
}

export type Bill = BillEditor<Header, Line, 'shopMoveApplyBill'>

export const { can, isOn } = rightsOf('shopMoveApplyBill')

export const moveStates = ['未处理', '同意', '拒绝', '等待处理']

export const dateLabel = () => (inEdition('ED_BIRCH') ? '申请日期' : '业务日期')

import type { BillLine, House } from '../../lines'
import type { Named } from '../../family'
import type { Photo } from '../../photos/photos'
import { round } from '../../round'
import type { J4Header } from '../j4Header'
import { j4LineMoney, type J4MoneyRules } from '../figures/j4LineMoney'
import type { WeighedLine } from '../lines/lineRows'

// Shared by returns: goods from a receipt, or from returnable stock, go back to a centre or a supplier.

export interface ReturnHeader extends J4Header {
  rdcDTO?: Named
  supplierDTO?: Named
  /** Id of the receipt that lines were imported from last. */
  fatherId?: string
  /** State of the return at the supplier; see `sendState`. */
  ediSendState?: number
}

/** A return as a list shows it. */
export type ListedReturn<Header extends ReturnHeader> = Header & {
  id: string
  checked?: boolean
  detailCount?: number
  sumTaxOutMoney?: number
  taxMoney?: number
}

const sendStates: Partial<Record<number, string>> = {
  0: '未发送',
  1: '已发送',
  2: '已同意',
  3: '已发货',
  4: '已收货',
  9: '被退回',
}

export const sendState = ({ ediSendState = 0 }: ReturnHeader) => sendStates[ediSendState] ?? sendStates[0]

export interface ReturnLine extends BillLine, Omit<WeighedLine, 'images'> {
  /** Id of the receipt's line. */
  preDetailId?: string
  billId?: string
  /** The warehouse that the goods leave. */
  outHouseDTO?: House | null
  busUnitOutAmount?: number | string
  price?: number
  taxPrice?: number
  /** Tax rate as a fraction. */
  tax?: number
  outMoney?: number
  outMoneyWithTax?: number
  taxOutMoney?: number
  memo?: string
  images?: Photo[] | null
  additional?: {
    id?: string
    assistUnit?: string
    assistUnitAmount?: number | string | null
    refuseReasonDTO?: Named
  } | null
}

export const houseOf = ({ outHouseDTO }: ReturnLine) => outHouseDTO

/** The money rules of returns. A change of unit keeps both moneys, unless the family's rules differ. */
export const returnMoney = <Line extends ReturnLine>(rules?: J4MoneyRules<Line>) =>
  j4LineMoney<Line>(
    {
      amount: 'busUnitOutAmount',
      price: 'price',
      taxPrice: 'taxPrice',
      rate: 'tax',
      money: 'outMoney',
      moneyWithTax: 'outMoneyWithTax',
      taxMoney: 'taxOutMoney',
    },
    { keepsNet: true, ...rules },
  )

export type ReturnMoney<Line extends ReturnLine> = ReturnType<typeof returnMoney<Line>>

/** For `prepareLine` of families that show prices as they are sent: only rounds the figures. */
export function roundReturned(line: ReturnLine): void {
  line.busUnitOutAmount = round(line.busUnitOutAmount)
  line.price = round(line.price)
  line.outMoney = round(line.outMoney)
  line.outMoneyWithTax = round(line.outMoneyWithTax)
  line.taxOutMoney = round(line.taxOutMoney)
}

import { shopWord } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { Meals } from '@/bill-common/j4/lines/lineRows'
import type { House, LineGoods } from '@/bill-common/lines'
import type { PlanLine } from '@/bill-common/order-plans/orderPlans'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** An amount that purchasing has taken off a line. */
export interface Reduction {
  id: string
  goodsDTO?: LineGoods | null
  reduceAmount?: number
  reduceEmp?: string
  reduceDate?: number
}

export interface Header extends J4Header {
  /** The purchaser. */
  stockEmpDTO?: Named
  arriveDate?: number
  /** How much of the bill has been passed on to suppliers; see `assignStates`. */
  assignState?: number
  reduce?: Reduction[] | null
}

/** Prices are for reference only: null if there is none, unrounded after an edit. */
export interface Line extends PlanLine, Meals {
  houseDTO?: House | null
  /** The requested amount before any reduction. */
  originalAmount?: number
  /** The amount to take off now. */
  reduceAmount?: number | string
  /** Whether the line has been passed on to a supplier; see `lineStates`. */
  assignFlag?: string | null
  assignAmount?: number
  assignAssistAmount?: number
  consultPrice?: number | null
  consultTaxPrice?: number | null
  /** The tax rate as a fraction. */
  consultTax?: number | null
  consultMoney?: number | null
  consultTaxMoney?: number | null
  consultMoneyWithTax?: number | null
  /** The figures above, rounded for the screen. */
  showPrice?: number
  showTaxPrice?: number
  showInMoney?: number
  showTaxInMoney?: number
  showInMoneyWithTax?: number
  memo?: string
}

export type Bill = BillEditor<Header, Line, 'stockApplyBill'>

export const BILL_TYPE = 18

export const { can, isOn } = rightsOf('stockApplyBill')

export const houseOf = ({ houseDTO }: Line) => houseDTO

export const assignStates = ['未完成', '进行中', '已完成']

const lineStates = ['未分派', '已分派', '不分派', '进行中']
export const lineState = ({ assignFlag }: Line): string => lineStates[Number(assignFlag ?? -1)] ?? ''

export const shopLabel = () => `申请${shopWord()}`

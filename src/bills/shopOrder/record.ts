import { inEdition } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { BillLine, House, LineGoods, LineUnit } from '@/bill-common/lines'
import type { PlanLine } from '@/bill-common/order-plans/orderPlans'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** What a store orders from its distribution centre. */
export interface Header extends J4Header {
  /** 1: checked again. 2 is the server's, and can be taken back like 0. */
  reCheckState?: number
  /** 0: the centre has not dispatched the order yet. */
  assignState?: number
  urgentFlag?: boolean
  /** "0": attached goods come along. */
  attachFlag?: string
  /** "1": the order makes up for what an earlier one lacked. */
  openSupplement?: string
  arriveDate?: number | ''
  /** 2: a forecast has filled the order. */
  autoType?: number
  orderGoodsPlanDTO?: Named
}

/** Goods that come along with others. */
export interface AttachedGoods {
  goods: LineGoods
  /** How much of them belongs to each batch of the main goods, and how many base units such a batch has. */
  busAmount: number
  attachGoodsMainAmount: number
  busUnit: LineUnit
  consultPrice?: number
  consultTaxPrice?: number
}

/** The prices are only a guide. */
export interface Line extends PlanLine {
  houseDTO?: House | null
  /** What the ordering plan allows; 0 is no limit. Old servers send texts. */
  minOrder?: number | string
  maxOrder?: number | string
  /** The amount is a multiple of it. */
  rounding?: number | string
  /** What the centre has dispatched. */
  assignAmount?: number
  assistUnitAssignAmount?: number
  /** What the warehouse has, shown on demand. */
  storeAmount?: number
  assistUnitOrderAmount?: number | null
  storeAmountAssistUnit?: number
  consultPrice?: number
  consultTaxPrice?: number
  /** The rate as a fraction. */
  consultTax?: number
  consultMoney?: number
  consultMoneyWithTax?: number
  consultTaxMoney?: number
  /** How the goods are supplied; "2": by a supplier, who can be chosen. */
  dispatchAttr?: string | null
  sendGoodPlanDetailId?: string
  memo?: string
  /** On a main line: what comes along. */
  goodsAttachList?: AttachedGoods[] | null
  /** Once something has come along. */
  attachGoodsMainAmount?: number | null
  /** On a line that came along: the main goods. */
  attachGoods?: LineGoods | null
  additional?: { assistUnit?: string; assistUnitAmount?: number | string | null } | null
}

export type Bill = BillEditor<Header, Line, 'shopOrderBill'>

export const BILL_TYPE = 5

export const { can, isOn } = rightsOf('shopOrderBill')

export const houseOf = ({ houseDTO }: Pick<Line, 'houseDTO'> & BillLine) => houseDTO

export const dateLabel = () => (inEdition('ED_BIRCH') ? '订货日期' : '业务日期')
export const arrivalLabel = () => (inEdition('ED_CEDAR') ? '期望到货日期' : '到货日期')

export const hasSupplements = () => can('openSupplement') && isOn('sysOrderBillSupplement')

/** The centre adds the attached goods at the audit; nobody sees them before. */
export const importsAttached = () =>
  can('attachFlag') && isOn('sysOrderGoodsAttachPlan') && !isOn('sysOrderGoodsAttachShow')

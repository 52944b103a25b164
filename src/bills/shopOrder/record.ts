import { inEdition } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { BillLine, House, LineGoods, LineUnit } from '@/bill-common/lines'
import type { PlanLine } from '@/bill-common/order-plans/orderPlans'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** A store's order at its distribution centre. */
export interface Header extends J4Header {
  /** State of the second check: 1 checked; 2 is set by the server and allows the same actions as 0. */
  reCheckState?: number
  /** 0: the centre has not dispatched the order yet. */
  assignState?: number
  urgentFlag?: boolean
  /** "0": attached goods are added to the order. */
  attachFlag?: string
  /** "1": the order supplements an earlier one. */
  openSupplement?: string
  arriveDate?: number | ''
  /** 2: the order was made from a forecast. */
  autoType?: number
  orderGoodsPlanDTO?: Named
}

/** Goods that are attached to others. */
export interface AttachedGoods {
  goods: LineGoods
  /** The amount attached for each batch of the main goods, and the size of such a batch in base units. */
  busAmount: number
  attachGoodsMainAmount: number
  busUnit: LineUnit
  consultPrice?: number
  consultTaxPrice?: number
}

/** Prices and moneys are for reference only. */
export interface Line extends PlanLine {
  houseDTO?: House | null
  /** Limits of the ordering plan; 0 means none. Old servers send strings. */
  minOrder?: number | string
  maxOrder?: number | string
  /** The amount must be a multiple of this. */
  rounding?: number | string
  /** The amount that the centre has dispatched. */
  assignAmount?: number
  assistUnitAssignAmount?: number
  /** The warehouse's stock, shown on demand. */
  storeAmount?: number
  assistUnitOrderAmount?: number | null
  storeAmountAssistUnit?: number
  consultPrice?: number
  consultTaxPrice?: number
  /** The tax rate as a fraction. */
  consultTax?: number
  consultMoney?: number
  consultMoneyWithTax?: number
  consultTaxMoney?: number
  /** How the goods are supplied; "2": by a supplier that the user can choose. */
  dispatchAttr?: string | null
  sendGoodPlanDetailId?: string
  memo?: string
  /** On a main line: the goods to attach. */
  goodsAttachList?: AttachedGoods[] | null
  /** On a main line: set once goods have been attached. */
  attachGoodsMainAmount?: number | null
  /** On an attached line: its main goods. */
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

/** True if the centre attaches goods at the audit only, so that the order doesn't show them before. */
export const importsAttached = () =>
  can('attachFlag') && isOn('sysOrderGoodsAttachPlan') && !isOn('sysOrderGoodsAttachShow')

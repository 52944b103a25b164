import type { BillFunction } from '@/core/pure/permissionTables'
import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { Meals } from '@/bill-common/j4/lines/lineRows'
import type { PlannedLine } from '@/bill-common/j4/figures/pricePlan'
import { houseOf, type OrderedLine, type SupplierOrder } from '@/bill-common/j4/orders/supplierOrder'
import type { PlanLine } from '@/bill-common/order-plans/orderPlans'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** An organisation's order at a supplier. */
export interface Header extends J4Header, SupplierOrder {
  /** See `kindOf`. */
  stockType?: number | null
  /** The id of the bill from which the server made the order. */
  fatherId?: string
  /** The purchaser. */
  stockEmpDTO?: Named
  rdcDTO?: Named
  assignState?: number
}

export interface Line extends OrderedLine, PlannedLine, PlanLine, Meals {
  goodsDTO?: PlannedLine['goodsDTO']
  unitDTO?: PlannedLine['unitDTO']
  /** The requested amount. */
  purchaseAmount?: number
  noTaxCostMoney?: number
  /** The usual price of the goods, on lines from a plan. */
  consultTax?: number
  consultTaxPrice?: number
  consultUnitDTO?: { value?: number } | null
}

export type Bill = BillEditor<Header, Line, 'stockOrderBill'>

export const BILL_TYPE = 7

export const { can, isOn } = rightsOf('stockOrderBill')
export type Right = BillFunction<'stockOrderBill'>

export { houseOf }

/** Returns what the goods are ordered for: 0 own use (the default), 1 delivery straight to a store, 2 resale. */
const kindOf = ({ stockType }: Header): number => stockType ?? 0

export const isOwn = (header: Header): boolean => kindOf(header) === 0

type Function =
  'price' | 'net' | 'gross' | 'rate' | 'tax' | 'editPrice' | 'editGross' | 'editRate' | 'editAmount'

/** The rights by kind of order. Functions that aren't listed need no right. */
const functions: Partial<Record<number, Partial<Record<Function, Right>>>> = {
  0: {
    price: 'zcprice',
    net: 'zcincostmoney',
    gross: 'zcinmoneywithtax',
    rate: 'zctaxrate',
    tax: 'zctaxinmoney',
    editPrice: 'editzcunitprice',
    editGross: 'editzcinmoneywithtax',
    editRate: 'editzctaxrate',
  },
  1: {
    price: 'zpprice',
    net: 'zpincostmoney',
    gross: 'zpinmoneywithtax',
    rate: 'zptaxrate',
    tax: 'zptaxinmoney',
    editPrice: 'editzpunitprice',
    editGross: 'editzpinmoneywithtax',
    editRate: 'editzptaxrate',
    editAmount: 'editzpcount',
  },
}

export function may(header: Header, what: Function): boolean {
  const code = functions[kindOf(header)]?.[what]
  return !code || can(code)
}

import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lines/lineRows'
import type { PlannedGoods } from '@/bill-common/j4/figures/pricePlan'
import type { SupplierOrder } from '@/bill-common/j4/orders/supplierOrder'
import { pairOf, type BillLine, type House, type LineUnit } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** An order for goods that a supplier delivers to a distribution centre for one of its stores. */
export interface Header extends J4Header, SupplierOrder {
  /** The distribution centre. */
  rdcDTO?: Named
  expressFlag?: boolean
  /** "1": the order supplements an earlier one. */
  openSupplement?: string
  /** The centre's warehouse. The server expects a single one for the whole order. */
  houseDTO?: House | null
}

export interface Line extends BillLine, WeighedLine {
  goodsDTO?: (PlannedGoods & { styleName?: string }) | null
  unitDTO?: (LineUnit & { codeFlag?: string }) | null
  /** `outHouseDTO` is the centre's warehouse, `houseDTO` the store's receiving warehouse. */
  outHouseDTO?: House | null
  houseDTO?: House | null
  busUnitAmount?: number | string
  /** The price that the store pays. Tax rates are fractions. */
  price?: number
  taxPrice?: number
  taxes?: number
  money?: number
  moneyWithTax?: number
  taxMoney?: number
  /** The price that the centre pays to the supplier. */
  costPrice?: number
  costTaxPrice?: number
  costTaxes?: number
  noTaxCostMoney?: number
  costMoneyWithTax?: number
  costTaxMoney?: number
  memo?: string
  assistUnit?: string
  assistUnitAmount?: number | string | null
}

export type Bill = BillEditor<Header, Line, 'shopStraightOrderBill'>

export const { can, isOn } = rightsOf('shopStraightOrderBill')

/** Lines are grouped by the pair of their two warehouses. */
export const houseOf = ({ outHouseDTO, houseDTO }: Line) => pairOf(outHouseDTO, houseDTO)

/** True for orders made by the server: their header is fixed, and no lines can be added. */
export const isMade = ({ autoType }: Header): boolean => (autoType ?? 1) !== 1

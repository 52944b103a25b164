import type { Named } from '@/bill-common/family'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { WeighedLine } from '@/bill-common/j4/lineRows'
import type { PlannedGoods } from '@/bill-common/j4/pricePlan'
import type { SupplierOrder } from '@/bill-common/j4/supplierOrder'
import { pairOf, type BillLine, type House, type LineUnit } from '@/bill-common/lines'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** What a supplier brings to a distribution centre for one of its stores. */
export interface Header extends J4Header, SupplierOrder {
  /** The centre. */
  rdcDTO?: Named
  expressFlag?: boolean
  /** "1": the order makes up for what an earlier one lacked. */
  openSupplement?: string
  /** The centre's warehouse, as the server wants to know it of the whole order. */
  houseDTO?: House | null
}

export interface Line extends BillLine, WeighedLine {
  goodsDTO?: (PlannedGoods & { styleName?: string }) | null
  unitDTO?: (LineUnit & { codeFlag?: string }) | null
  /** The centre's warehouse, and the store's, which takes the goods in. */
  outHouseDTO?: House | null
  houseDTO?: House | null
  busUnitAmount?: number | string
  /** What the store pays. Rates are fractions. */
  price?: number
  taxPrice?: number
  taxes?: number
  money?: number
  moneyWithTax?: number
  taxMoney?: number
  /** What the centre pays the supplier. */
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

/** Lines stand in the order by the two warehouses that they belong to. */
export const houseOf = ({ outHouseDTO, houseDTO }: Line) => pairOf(outHouseDTO, houseDTO)

/** Orders that the server has made keep their header and take no further lines. */
export const isMade = ({ autoType }: Header): boolean => (autoType ?? 1) !== 1

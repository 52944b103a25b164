import { inEdition } from '@/bill-common/editions'
import type { FreightFigures } from '@/bill-common/j4/receipts/freight'
import { closedTo, type J4Header } from '@/bill-common/j4/j4Header'
import type { MealLine, WeighedLine } from '@/bill-common/j4/lines/lineRows'
import type { Named } from '@/bill-common/family'
import type { BillLine, House, LineGoods, LineUnit } from '@/bill-common/lines'
import type { Photo } from '@/bill-common/photos/photos'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** The type of a purchase receipt in requests. */
export const BILL_TYPE = 20

/** A purchase receipt. Records without a choice are `{}`; times are in milliseconds. */
export interface Header extends J4Header {
  /** The id of the order that the goods come from; empty on bills made by hand. */
  fatherId?: string
  /** The purpose of the purchase: 0 own use, 1 on behalf of the distribution centre, 2 resale. */
  stockType?: number
  /** 3: the supplier has reported the delivery. */
  ediSendState?: number
  /** "0": the supplier's prices can be accepted; "1": they can be refused. */
  ediPriceFlag?: string
  /** How much of the goods has been issued: 0 nothing, 1 a part, 2 everything. */
  receiveState?: number
  orderDate?: number
  arriveDate?: number | ''
  supplierDTO?: Named
  /** The purchaser. */
  stockEmpDTO?: Named
  hasReckonCost?: number
  assignState?: number
}

export interface StockInGoods extends LineGoods {
  /** True if the goods have a shelf life. */
  periodFlag?: boolean
  /** The base unit of the goods. */
  unitsId?: string
  unitName?: string
  unitValue?: number
  barCodeFlag?: string
}

/** A line of received goods. Amounts are strings while they are typed. */
export interface Line extends BillLine, FreightFigures, Omit<WeighedLine, 'images'>, MealLine {
  goodsDTO?: StockInGoods | null
  unitDTO?: (LineUnit & { codeFlag?: string }) | null
  inHouseDTO?: (House & { code?: string }) | null
  busUnitInAmount?: number | string
  rawAmount?: number
  price?: number
  taxPrice?: number
  /** The tax rate as a fraction. */
  tax?: number
  inMoney?: number
  inMoneyWithTax?: number | string
  taxInMoney?: number
  costTaxPrice?: number
  /** The prices in the supplier's price plan, with the tax rate as a fraction. */
  pricePlanDTO?: { price?: number; taxes?: number; priceWithTax?: number; unit?: LineUnit } | null
  /** "1": priced by bar code, if the goods have one. */
  getPriceWay?: string
  memo?: string
  batchCode?: string
  productDate?: number
  /** The storage position in the warehouse. */
  positionCode?: string
  receiveState?: number
  outOrderAmount?: number
  /** The id of the order line that this line was made from. */
  preDetailId?: string
  ediDeliveryAmount?: number
  ediDeliveryPrice?: number
  ediDeliveryMoneyWithTaxes?: number
  ediDeliveryTaxes?: number
  weightState?: number
  /** True if the goods were expected but have not arrived. */
  shortageFlag?: boolean
  /** 3: filled in from a QR code. */
  autoType?: number
  assistUnitAmount?: number | string | null
  images?: Photo[] | null
  /** The scanned count, until it is saved as the amount. */
  scanAmount?: number | string
  additional?:
    | (FreightFigures &
        MealLine['additional'] & {
          assistUnit?: string
          assistUnitAmount?: number | string
          /** 1: the amount was counted by scanner. */
          redScan?: number
        })
    | null
}

export const houseOf = ({ inHouseDTO }: Line) => inHouseDTO

export type Bill = BillEditor<Header, Line, 'shopStockInBill'>

/** How a bill was made. */
export const autoTypes: Partial<Record<number, string>> = {
  0: '自动生成',
  1: '手动生成',
  6: '快速生成',
  7: '补单生成',
  10: '禾采通2.0',
  21: '物流随行单生成',
  22: 'WMS生成',
  25: '导入生成',
}

export const dateLabel = (): string => (inEdition('ED_BIRCH') ? '入库日期' : '业务日期')

/** How much of the goods has been issued, by `receiveState`. */
export const issueStates = ['未领用', '领用中', '已领用']

/** True for bills from the ordering system, which decides on goods, supplier and prices. */
export const isFromOrderingSystem = ({ autoType }: Header): boolean => autoType === 10

/** Whether the line comes from the ordering system, too. Goods that the user has just added are his own. */
export const isOrdered = (header: Header, { id }: Line): boolean =>
  Boolean(id) && isFromOrderingSystem(header)

export const { can } = rightsOf('shopStockInBill')

/** Locks attachments. */
export const isClosed = closedTo(can)

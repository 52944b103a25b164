import { inEdition } from '@/bill-common/editions'
import type { FreightFigures } from '@/bill-common/j4/freight'
import { closedTo, isAtStage, isSubmitted, type J4Header } from '@/bill-common/j4/j4Header'
import type { MealLine, WeighedLine } from '@/bill-common/j4/lineRows'
import type { Named } from '@/bill-common/family'
import type { BillLine, House, LineGoods, LineUnit } from '@/bill-common/lines'
import type { Photo } from '@/bill-common/photos/photos'
import { rightsOf } from '@/bill-common/rightsOf'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** "20" purchase receipt, where a request names the kind of bill. */
export const BILL_TYPE = 20

/** A purchase receipt. A sub-record without a choice is `{}`, and times are in milliseconds. */
export interface Header extends J4Header {
  /** The order that the goods come from; empty on bills made by hand. */
  fatherId?: string
  /** 0 bought by the store itself, 1 delivered for the centre, 2 sold on. */
  stockType?: number
  /** 3: the supplier has reported the delivery. */
  ediSendState?: number
  /** "0": the supplier's prices can be agreed to, "1": they can be refused. */
  ediPriceFlag?: string
  /** Whether the goods have been issued: 0 none, 1 some, 2 all. */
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
  /** The goods have a shelf life. */
  periodFlag?: boolean
  /** The goods' own unit. */
  unitsId?: string
  unitName?: string
  unitValue?: number
  barCodeFlag?: string
}

/** Received goods. An amount is text while it is being typed. */
export interface Line extends BillLine, FreightFigures, Omit<WeighedLine, 'images'>, MealLine {
  goodsDTO?: StockInGoods | null
  unitDTO?: (LineUnit & { codeFlag?: string }) | null
  inHouseDTO?: (House & { code?: string }) | null
  busUnitInAmount?: number | string
  rawAmount?: number
  price?: number
  taxPrice?: number
  /** The rate as a fraction. */
  tax?: number
  inMoney?: number
  inMoneyWithTax?: number | string
  taxInMoney?: number
  costTaxPrice?: number
  /** What the goods cost by the supplier's price plan, the rate as a fraction. */
  pricePlanDTO?: { price?: number; taxes?: number; priceWithTax?: number; unit?: LineUnit } | null
  /** "1": priced by bar code, where the goods have one. */
  getPriceWay?: string
  memo?: string
  batchCode?: string
  productDate?: number
  /** The place in the warehouse. */
  positionCode?: string
  receiveState?: number
  outOrderAmount?: number
  /** The order's line that this one comes from. */
  preDetailId?: string
  ediDeliveryAmount?: number
  ediDeliveryPrice?: number
  ediDeliveryMoneyWithTaxes?: number
  ediDeliveryTaxes?: number
  weightState?: number
  /** The goods were expected and have not come. */
  shortageFlag?: boolean
  /** 3: filled from a QR code. */
  autoType?: number
  assistUnitAmount?: number | string | null
  images?: Photo[] | null
  /** What a scanner has counted, until it is saved as the amount. */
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

/** The ways in which a bill is made. */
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

/** How much of the goods has been issued, by code. */
export const issueStates = ['未领用', '领用中', '已领用']

/** Made by the ordering product, which alone decides what was bought, from whom and at what price. */
export const isFromHecaitong = ({ autoType }: Header): boolean => autoType === 10

export const { can } = rightsOf('shopStockInBill')

/** Closes what stands beside the bill: its attachments and the issue of its goods. */
export const isClosed = closedTo(can)

/** Closes header and lines. A bill whose approval was refused is open again. */
export const isCardLocked = (header: Header): boolean => isClosed(header) || isSubmitted(header)

/** Closes line editor, line search and scanning, also after a refused approval. */
export const isEditorLocked = (header: Header): boolean => isClosed(header) || !isAtStage(header, '-1', '0')

import type { Named } from '../family'
import type { BillLine, House, HousePair } from '../lines'
import { rateFrom } from '../taxes'
import { lineOfGoods, type FlatGoods } from './goodsLine'

/** Goods that leave a warehouse of a distribution centre. */
export interface OutBoundLine extends BillLine {
  outHouseDTO?: Named | null
  /** The store's warehouse that gets the goods; customers have none. */
  shopHouseDTO?: Named | null
  busUnitOutAmount?: number | string
  outAssistAmount?: number | string
  assistUnit?: string
  /** Whether the second amount follows the first one. */
  assistUnitFlag?: boolean
  price?: number
  taxPrice?: number
  /** Tax rate as a fraction. */
  tax?: number
  outMoney?: number
  outMoneyWithTax?: number
  taxOutMoney?: number
  costPrice?: number
  costMoney?: number
  canChangePriceFlag?: boolean
  canChangeTaxFlag?: boolean
  batchCode?: string | null
  memo?: string
  /** How much of the scanned goods is to be delivered. */
  adviseAmount?: number | null
}

/** Goods with their prices, as pickers and scans return them. */
export interface SoldGoods extends FlatGoods {
  salePrice: number
  taxesPrice: number
  taxes: number
  adviseAmount?: number | null
  batchCode?: string
}

export const outBoundLineOf = (goods: SoldGoods): OutBoundLine => ({
  ...lineOfGoods(goods),
  giftFlag: false,
  price: goods.salePrice,
  taxPrice: goods.taxesPrice,
  tax: rateFrom(goods.taxes),
  outMoney: 0,
  outMoneyWithTax: 0,
  taxOutMoney: 0,
})

/** Returns the warehouse that goods leave and, where lines belong to two warehouses, the one that gets them. */
export const placesOf = (house: House): { out: House; into?: House } =>
  'into' in house ? (house as HousePair) : { out: house }

/** Returns the warehouse of the first line, which a new bill must name. */
export const firstOutHouse = ({ id }: { id?: string }, lines: readonly OutBoundLine[]): object =>
  id ? {} : { houseDTO: { ...lines[0]?.outHouseDTO } }

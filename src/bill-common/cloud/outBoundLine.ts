import type { Named } from '../family'
import type { BillLine, House, HousePair } from '../lines'
import { rateFrom } from '../taxes'
import { lineOfGoods, type FlatGoods } from './goodsLine'

/** Goods that leave a warehouse of a distribution centre. */
export interface OutBoundLine extends BillLine {
  outHouseDTO?: Named | null
  /** The store's warehouse that the goods go to; a customer has none. */
  shopHouseDTO?: Named | null
  busUnitOutAmount?: number | string
  outAssistAmount?: number | string
  assistUnit?: string
  /** The amount in the second unit follows the other one. */
  assistUnitFlag?: boolean
  price?: number
  taxPrice?: number
  /** The rate as a fraction. */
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
  /** How much of scanned goods there is to deliver. */
  adviseAmount?: number | null
}

/** Goods with their prices, as pickers and scans give them. */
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

/** The warehouse that goods leave, and the one that they go to where lines belong to both. */
export const placesOf = (house: House): { out: House; into?: House } =>
  'into' in house ? (house as HousePair) : { out: house }

/** A new bill names the warehouse of its first line. */
export const firstOutHouse = ({ id }: { id?: string }, lines: readonly OutBoundLine[]): object =>
  id ? {} : { houseDTO: { ...lines[0]?.outHouseDTO } }

import { divide, readNumber, toFixedParseNumber } from '@/core/pure/numbers'
import { asList } from '@/core/pure/records'
import type { Named } from '../family'
import type { ClassQuery } from '../goods-picker/useClassedList'
import type { BillLine, House } from '../lines'
import { rateFrom } from '../taxes'
import type { AppendableLine } from './appendedLines'
import type { CloudHeader } from './cloudBill'
import { lineOfGoods, type FlatGoods } from './goodsLine'

/** Goods that a centre requests, orders or receives for one of its warehouses. */
export interface InBoundLine extends AppendableLine {
  inHouseDTO?: Named | null
  inAssistAmount?: number
  assistUnit?: string
  assistUnitFlag?: boolean
  assistUnitRatio?: number
  price?: number
  taxPrice?: number
  /** Tax rate as a fraction. */
  tax?: number
  inMoney?: number
  inMoneyWithTax?: number
  taxInMoney?: number
  /** The amount that was requested. */
  parentAmount?: number
  batchCode?: string
  memo?: string
  canChangePriceFlag?: boolean
}

export const houseOf = ({ inHouseDTO }: InBoundLine) => inHouseDTO

/** Returns the warehouse of the first line, which a new bill must name. */
export const firstHouse = ({ id }: { id?: string }, lines: readonly InBoundLine[]): object =>
  id ? {} : { houseDTO: { ...lines[0]?.inHouseDTO } }

/** Converts an amount to the goods' second unit. */
export const toAssist = ({ goodsDTO, unitDTO }: BillLine, amount: unknown): number =>
  toFixedParseNumber(
    divide(readNumber(amount) * readNumber(unitDTO?.value), readNumber(goodsDTO?.assistUnitRatio)),
    4,
  )

/** Goods with their prices, as pickers return them. */
export interface DeliveredGoods extends FlatGoods {
  busPrice: number
  taxesPrice: number
  taxes: number
}

const inBoundLineOf = (goods: DeliveredGoods): InBoundLine => ({
  ...lineOfGoods(goods),
  price: goods.busPrice,
  taxPrice: goods.taxesPrice,
  tax: rateFrom(goods.taxes),
  inMoney: 0,
  inMoneyWithTax: 0,
  taxInMoney: 0,
})

/** Turns goods into the rows of a picker. */
export const inBoundLinesOf = (goods: DeliveredGoods[]): InBoundLine[] => asList(goods).map(inBoundLineOf)

/** Returns the request for the goods of a picker that fills one warehouse of a bill. */
export const goodsQuery = (
  { classId, keyword, start, size }: ClassQuery,
  { rdcDTO, businessDate }: CloudHeader,
  house: House,
) => ({
  start,
  size,
  paged: true,
  goodsTypeId: classId || null,
  rdcId: rdcDTO?.id,
  inHouseId: house.id,
  workDate: businessDate,
  searchText: keyword,
})

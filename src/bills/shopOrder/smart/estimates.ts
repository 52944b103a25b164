import { divide, dropNoise, readNumber } from '@/core/pure/numbers'
import type { LineGoods } from '@/bill-common/lines'
import type { Named } from '@/bill-common/family'
import { round } from '@/bill-common/round'

interface Priced {
  busUnitAmount?: number
  consultMoney?: number
  consultPrice?: number
}

/** The expected sales of a dish: the server's figures and the user's. */
export interface DishEstimate extends Priced {
  foodCode?: string
  foodName?: string
  foodPy?: string
  foodUnitName?: string
  /** Portions per 1000 yuan of turnover. */
  foodThousandCount?: number
  foodReckonCount?: number
  customFoodThousandCount?: number | string
  foodCustomCount?: number | string
}

/** The expected consumption of a raw material. */
export interface GoodsEstimate extends Priced {
  goods?: LineGoods
  unit?: Named
  previousReckonCount?: number
  reckonCount?: number
  customCount?: number | string
}

function withPrice<Row extends Priced>(row: Row): Row {
  const busUnitAmount = round(row.busUnitAmount)
  const consultMoney = busUnitAmount ? round(row.consultMoney) : 0
  return { ...row, busUnitAmount, consultMoney, consultPrice: round(divide(consultMoney, busUnitAmount)) }
}

/** The user's figures start as the server's. */
export const beginDish = (row: DishEstimate): DishEstimate => ({
  ...withPrice(row),
  customFoodThousandCount: row.foodThousandCount,
  foodCustomCount: row.foodReckonCount,
})
export const beginGoods = (row: GoodsEstimate): GoodsEstimate => ({
  ...withPrice(row),
  customCount: Math.max(0, readNumber(row.reckonCount)),
})

/** Calculates the portions from the share of turnover, rounded up. */
export function followShare(dish: DishEstimate, turnover: number): void {
  const portions = Math.ceil(dropNoise((readNumber(dish.customFoodThousandCount) * turnover) / 1000))
  dish.foodReckonCount = dish.foodCustomCount = portions
}

/** True if one of the texts contains the keyword. */
const holds = (keyword: string, texts: readonly (string | undefined)[]) =>
  texts.some((text) => text?.toLowerCase().includes(keyword.toLowerCase()))

export const findDishes = (rows: readonly DishEstimate[], keyword: string): DishEstimate[] =>
  keyword ? rows.filter((row) => holds(keyword, [row.foodCode, row.foodName, row.foodPy])) : [...rows]
export const findGoods = (rows: readonly GoodsEstimate[], keyword: string): GoodsEstimate[] =>
  keyword ? rows.filter(({ goods }) => holds(keyword, [goods?.code, goods?.name, goods?.pinYin])) : [...rows]

/** The figures that the user has confirmed for the order. */
export interface Chosen {
  goods: GoodsEstimate[] | null
  foods: DishEstimate[] | null
  /** Whether to take the differences of stocktakes and expected losses into account; 1 or 0. */
  checkFlag: number
  breakFlag: number
}

const orNull = <Row>(rows: Row[]) => (rows.length ? rows : null)

/** Drops rows with an amount of 0. Rows hidden by a search are kept. */
export const keptGoods = (rows: readonly GoodsEstimate[]) =>
  orNull(rows.filter(({ customCount }) => readNumber(customCount) > 0))
export const keptDishes = (rows: readonly DishEstimate[]) =>
  orNull(rows.filter(({ foodCustomCount }) => readNumber(foodCustomCount) > 0))

import { divide, dropNoise, readNumber } from '@/core/pure/numbers'
import type { LineGoods } from '@/bill-common/lines'
import type { Named } from '@/bill-common/family'
import { round } from '@/bill-common/round'

interface Priced {
  busUnitAmount?: number
  consultMoney?: number
  consultPrice?: number
}

/** How many portions of a dish will be sold: the server's figures, and the user's. */
export interface DishEstimate extends Priced {
  foodCode?: string
  foodName?: string
  foodPy?: string
  foodUnitName?: string
  /** For each 1000 yuan of turnover. */
  foodThousandCount?: number
  foodReckonCount?: number
  customFoodThousandCount?: number | string
  foodCustomCount?: number | string
}

/** How much of a raw material will be used. */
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

/** The user begins with the server's figures. */
export const beginDish = (row: DishEstimate): DishEstimate => ({
  ...withPrice(row),
  customFoodThousandCount: row.foodThousandCount,
  foodCustomCount: row.foodReckonCount,
})
export const beginGoods = (row: GoodsEstimate): GoodsEstimate => ({
  ...withPrice(row),
  customCount: Math.max(0, readNumber(row.reckonCount)),
})

/** Another share of the turnover gives another number of portions; a part of one is a whole one. */
export function followShare(dish: DishEstimate, turnover: number): void {
  const portions = Math.ceil(dropNoise((readNumber(dish.customFoodThousandCount) * turnover) / 1000))
  dish.foodReckonCount = dish.foodCustomCount = portions
}

/** Whether one of the texts holds what is searched. */
const holds = (keyword: string, texts: readonly (string | undefined)[]) =>
  texts.some((text) => text?.toLowerCase().includes(keyword.toLowerCase()))

export const findDishes = (rows: readonly DishEstimate[], keyword: string): DishEstimate[] =>
  keyword ? rows.filter((row) => holds(keyword, [row.foodCode, row.foodName, row.foodPy])) : [...rows]
export const findGoods = (rows: readonly GoodsEstimate[], keyword: string): GoodsEstimate[] =>
  keyword ? rows.filter(({ goods }) => holds(keyword, [goods?.code, goods?.name, goods?.pinYin])) : [...rows]

/** What the user has decided to order by. */
export interface Chosen {
  goods: GoodsEstimate[] | null
  foods: DishEstimate[] | null
  /** Stock-taking differences and expected losses are considered; 1 or 0. */
  checkFlag: number
  breakFlag: number
}

const orNull = <Row>(rows: Row[]) => (rows.length ? rows : null)

/** Rows at 0 order nothing. Those that a search hides count like the others. */
export const keptGoods = (rows: readonly GoodsEstimate[]) =>
  orNull(rows.filter(({ customCount }) => readNumber(customCount) > 0))
export const keptDishes = (rows: readonly DishEstimate[]) =>
  orNull(rows.filter(({ foodCustomCount }) => readNumber(foodCustomCount) > 0))

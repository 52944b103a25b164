import { newDate } from '@/core/pure/dates'
import { readNumber, toFixedParseNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { J4Header } from '@/bill-common/j4/j4Header'
import { groupLines, isLive, removeLines, type BillLine } from '@/bill-common/lines'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** A kitchen's forecast of the dishes to be sold on the next days. */
export interface Header extends J4Header {
  /** True or 1 if a store order was made from the forecast. */
  hasOrder?: number | boolean | null
}

/**
 * The portions of a dish for one day. These are the lines of a forecast, which are marked, saved and sent. A dish is
 * only a group of them.
 */
export interface Line extends BillLine {
  /** The id of the dish in its sales unit. */
  foodUnitId: string
  foodName?: string
  foodCode?: string
  foodUnitName?: string
  /** 00:00 of the day, in milliseconds. */
  reckonDate: number
  foodCount?: number | string
}

export type Bill = BillEditor<Header, Line, 'foodReckonBill'>

/** A dish with all its days, as the bill shows it. */
export interface DishLine extends BillLine {
  /** Without deleted days. */
  days: Line[]
  total: number
}

/** The server groups days by dish, and only the group has the dish's name. Old servers send dates as strings. */
export type SentDish = Partial<Line> & { details?: Line[] | null }

export const daysOf = ({ details, ...dish }: SentDish): Line[] =>
  (details ?? []).map((day) => ({ ...dish, ...day, reckonDate: newDate(day.reckonDate).getTime() }))

/** Adds the fields that pickers, cells and searches expect. `withoutGoods` removes them. */
export const asGoods = (day: Line): Line => ({
  ...day,
  goodsDTO: { id: day.foodUnitId, name: day.foodName, code: day.foodCode },
  unitDTO: { name: day.foodUnitName },
})

export const withoutGoods = ({ goodsDTO: _dish, unitDTO: _unit, ...day }: Line) => day

/** Returns the sum of the rounded counts, rounded itself. */
export const totalOf = (days: readonly Line[], decimals: number): number =>
  toFixedParseNumber(
    days.reduce((sum, { foodCount }) => sum + toFixedParseNumber(readNumber(foodCount), decimals), 0),
    decimals,
  )

/** Groups lines by dish. Totals of dishes in `picked` are rounded like amounts, as in the picker; others like money. */
export function dishesOf(lines: readonly Line[], picked: ReadonlySet<string> = new Set()): DishLine[] {
  return groupLines(lines.filter(isLive), ({ foodUnitId }) => ({ id: foodUnitId })).map(
    ({ id, lines: days }) => ({
      uuid: id,
      id: days.find((day) => day.id)?.id,
      goodsDTO: days[0]?.goodsDTO,
      unitDTO: days[0]?.unitDTO,
      days,
      total: totalOf(days, picked.has(id) ? store.sysPointSize : store.sysMoneyPointSize),
    }),
  )
}

/** Returns the days of the forecast, sorted. */
export const datesOf = (lines: readonly Line[]): number[] =>
  [...new Set(lines.filter(isLive).map(({ reckonDate }) => reckonDate))].sort((one, other) => one - other)

/** Replaces days by their edited copies, in the order of the copies. */
export function replaceDays(lines: Line[], edited: readonly Line[]): void {
  const held = new Set(lines.map(({ uuid }) => uuid))
  const days = edited.filter(({ uuid }) => held.has(uuid))
  const changed = new Set(days.map(({ uuid }) => uuid))
  lines.forEach((line, index) => {
    if (changed.has(line.uuid)) lines[index] = days.shift() ?? line
  })
}

export const removeDish = (lines: Line[], { uuid }: DishLine): void =>
  removeLines(lines, ({ foodUnitId }) => foodUnitId === uuid)

/** Takes over edited and deleted dishes from a copy of all dishes. */
export function takeDishes(lines: Line[], dishes: readonly DishLine[]): void {
  const kept = new Map(dishes.filter(isLive).map((dish) => [dish.uuid, dish]))
  removeLines(lines, ({ foodUnitId }) => !kept.has(foodUnitId))
  for (const { days } of kept.values()) replaceDays(lines, days)
}

/** Takes over the dishes picked for a day. The days of a dish stay together, and new dishes come last. */
export function takePicked(lines: readonly Line[], picked: readonly Line[], date: number): Line[] {
  const rest = new Map(picked.map((day) => [day.uuid, { ...day, reckonDate: date }]))
  const held = lines.flatMap((line) => {
    if (line.reckonDate !== date) return [line]
    const day = rest.get(line.uuid)
    rest.delete(line.uuid)
    return day ? [day] : []
  })
  const dishes = groupLines([...held, ...rest.values()], ({ foodUnitId }) => ({ id: foodUnitId }))
  return dishes.flatMap(({ lines: days }) => days)
}

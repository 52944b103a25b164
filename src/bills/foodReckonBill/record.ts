import { newDate } from '@/core/pure/dates'
import { readNumber, toFixedParseNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { J4Header } from '@/bill-common/j4/j4Header'
import { groupLines, isLive, removeLines, type BillLine } from '@/bill-common/lines'
import type { BillEditor } from '@/bill-common/useBillEditor'

/** What a kitchen expects to sell on the days to come. */
export interface Header extends J4Header {
  /** A store order has been made of the forecast. */
  hasOrder?: number | boolean | null
}

/**
 * How many portions of a dish one day will need. These are the lines of a forecast: they are marked, saved
 * and sent. The dish itself is only a group of them.
 */
export interface Line extends BillLine {
  /** The dish in its sales unit. */
  foodUnitId: string
  foodName?: string
  foodCode?: string
  foodUnitName?: string
  /** 00:00 of the day, in milliseconds. */
  reckonDate: number
  foodCount?: number | string
}

export type Bill = BillEditor<Header, Line, 'foodReckonBill'>

/** A dish as the bill shows it. */
export interface DishLine extends BillLine {
  /** Removed days are not among them. */
  days: Line[]
  total: number
}

/** The server sends days by dish, and names the dish only there. Old ones write the days as text. */
export type SentDish = Partial<Line> & { details?: Line[] | null }

export const daysOf = ({ details, ...dish }: SentDish): Line[] =>
  (details ?? []).map((day) => ({ ...dish, ...day, reckonDate: newDate(day.reckonDate).getTime() }))

/** Gives a day the form that pickers, cells and searches know; `withoutGoods` takes it back. */
export const asGoods = (day: Line): Line => ({
  ...day,
  goodsDTO: { id: day.foodUnitId, name: day.foodName, code: day.foodCode },
  unitDTO: { name: day.foodUnitName },
})

export const withoutGoods = ({ goodsDTO: _dish, unitDTO: _unit, ...day }: Line) => day

/** The sum of the counts as they are shown, and itself rounded. */
export const totalOf = (days: readonly Line[], decimals: number): number =>
  toFixedParseNumber(
    days.reduce((sum, { foodCount }) => sum + toFixedParseNumber(readNumber(foodCount), decimals), 0),
    decimals,
  )

/** The dishes of the lines. `picked` are those whose total follows from the picker, which rounds as amounts are. */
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

/** The days on which there is something to cook. */
export const datesOf = (lines: readonly Line[]): number[] =>
  [...new Set(lines.filter(isLive).map(({ reckonDate }) => reckonDate))].sort((one, other) => one - other)

/** Takes over days that were edited on a copy, in their new order. */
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

/** Takes over dishes that were edited or removed on a copy of all of them. */
export function takeDishes(lines: Line[], dishes: readonly DishLine[]): void {
  const kept = new Map(dishes.filter(isLive).map((dish) => [dish.uuid, dish]))
  removeLines(lines, ({ foodUnitId }) => !kept.has(foodUnitId))
  for (const { days } of kept.values()) replaceDays(lines, days)
}

/** Takes over what was picked for a day. The days of a dish stay together, and new dishes come last. */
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

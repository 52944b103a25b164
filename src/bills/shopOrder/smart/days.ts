import { getCustomAssignDate, setDate } from '@/core/pure/dates'
import { divide, toFixedParseNumber } from '@/core/pure/numbers'
import { round } from '@/bill-common/round'

/** A store's turnover on a day; `rq` is the date, such as "2023-05-08". */
export interface DayMoney {
  id?: string
  rq: string
  money?: number | string
}

const SAFETY = { id: 'fullMoney', rq: '安全额' }

const dayAfter = (time: number | undefined, days: number) =>
  setDate(getCustomAssignDate(new Date(time ?? Date.now()), days))

/** Returns a row for each day that the goods have to last, and one for the safety margin. */
export const newDays = (from: number | undefined, count: number): DayMoney[] => [
  ...Array.from({ length: count }, (_day, index) => ({ rq: dayAfter(from, index), money: 0 })),
  { ...SAFETY, money: 0 },
]

const isSafety = ({ id, rq }: DayMoney) => id === SAFETY.id || rq === SAFETY.rq

/** Adds up the turnover. The safety margin is part of the total, but doesn't count as a day in the average. */
export function sumUp(days: readonly DayMoney[]): { total: number; average: number } {
  const total = round(days.reduce((sum, { money }) => sum + round(money), 0))
  const count = days.filter((day) => !isSafety(day) && round(day.money) > 0).length
  return { total, average: toFixedParseNumber(divide(total, count)) }
}

/** Returns the days before an order, latest first. */
export const pastDays = (before: number | undefined, count: number, known: readonly DayMoney[]): DayMoney[] =>
  Array.from({ length: count }, (_day, index) => {
    const rq = dayAfter(before, -index - 1)
    const found = known.find((day) => day.rq === rq)
    return { rq, money: found ? round(found.money) : '--' }
  })

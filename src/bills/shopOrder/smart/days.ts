import { getCustomAssignDate, setDate } from '@/core/pure/dates'
import { divide, toFixedParseNumber } from '@/core/pure/numbers'
import { round } from '@/bill-common/round'

/** What a store turns over on a day, which is written "2023-05-08". */
export interface DayMoney {
  id?: string
  rq: string
  money?: number | string
}

const SAFETY = { id: 'fullMoney', rq: '安全额' }

const dayAfter = (time: number | undefined, days: number) =>
  setDate(getCustomAssignDate(new Date(time ?? Date.now()), days))

/** A row for each day that the goods have to last, and one for what is added to be safe. */
export const newDays = (from: number | undefined, count: number): DayMoney[] => [
  ...Array.from({ length: count }, (_day, index) => ({ rq: dayAfter(from, index), money: 0 })),
  { ...SAFETY, money: 0 },
]

const isSafety = ({ id, rq }: DayMoney) => id === SAFETY.id || rq === SAFETY.rq

/** The safety amount counts in the sum, and isn't a day of its own in the average. */
export function sumUp(days: readonly DayMoney[]): { total: number; average: number } {
  const total = round(days.reduce((sum, { money }) => sum + round(money), 0))
  const count = days.filter((day) => !isSafety(day) && round(day.money) > 0).length
  return { total, average: toFixedParseNumber(divide(total, count)) }
}

/** The days before an order, the last one first. */
export const pastDays = (before: number | undefined, count: number, known: readonly DayMoney[]): DayMoney[] =>
  Array.from({ length: count }, (_day, index) => {
    const rq = dayAfter(before, -index - 1)
    const found = known.find((day) => day.rq === rq)
    return { rq, money: found ? round(found.money) : '--' }
  })

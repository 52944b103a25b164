import { addMonth, compareDate, compareDateRange, getCustomAssignDate, newDate, setDate } from '../pure/dates'
import { toFixedZPX } from '../pure/numbers'
import { store } from './store'

type DateOrText = Date | string

const at = (day: Date, time: string) => `${setDate(day)} ${time}`

/** One customer's edition filters by a few days instead of a month. */
const rangeIsShort = () => store.systemParams.customVersion === 'ED_KALMIA'

export function orderFilterEndDate(): string {
  return at(new Date(), '23:59')
}

export function orderFilterStartDate(date: DateOrText = new Date()): string {
  return at(rangeIsShort() ? getCustomAssignDate(date, -2) : addMonth(newDate(date), -1), '00:00')
}

/** The end of a range that begins on the date. */
export function orderFilterDate(date: DateOrText = new Date(), months = 1, time = '23:59'): string {
  return rangeIsShort()
    ? at(getCustomAssignDate(date, 2), '00:00')
    : at(addMonth(newDate(date), months), time)
}

/** Whether a list may be filtered by the range. */
export function orderFilterRangeDate(start: DateOrText = new Date(), end: DateOrText = new Date()): boolean {
  if (rangeIsShort()) return compareDateRange(start, end, 3)
  return compareDate(end, start) && compareDate(addMonth(newDate(start), 1), end)
}

interface ReportTable {
  columns: readonly { property?: string }[]
  data: readonly object[]
}

/** A report's sum row, one text for each column. */
export function reportSumAddUnitFunc(
  { columns, data }: ReportTable,
  moneyProperties: readonly string[],
): string[] {
  return columns.map(({ property = '' }, index) => {
    if (index === 0) return '合计'
    const numbers = data
      .map((row) => Number((row as Record<string, unknown>)[property]))
      .filter((number) => !Number.isNaN(number))
    if (numbers.length === 0) return ''
    const sum = numbers.reduce((total, number) => total + number, 0)
    return moneyProperties.includes(property) ? `${toFixedZPX(sum, 2)} 元` : toFixedZPX(sum, 2, false)
  })
}

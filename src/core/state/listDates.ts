import { addMonth, compareDate, compareDateRange, getCustomAssignDate, newDate, setDate } from '../pure/dates'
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

/** The end of a date range that begins on the given date. */
export function orderFilterDate(date: DateOrText = new Date(), months = 1, time = '23:59'): string {
  return rangeIsShort()
    ? at(getCustomAssignDate(date, 2), '00:00')
    : at(addMonth(newDate(date), months), time)
}

/** Whether a date range is short enough to filter a list by. */
export function orderFilterRangeDate(start: DateOrText = new Date(), end: DateOrText = new Date()): boolean {
  if (rangeIsShort()) return compareDateRange(start, end, 3)
  return compareDate(end, start) && compareDate(addMonth(newDate(start), 1), end)
}

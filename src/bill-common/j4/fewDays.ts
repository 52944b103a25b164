import { compareDateRange, getCustomAssignDate, setDate } from '@/core/pure/dates'
import { orderFilterDate, orderFilterRangeDate, orderFilterStartDate } from '@/core/state/listDates'
import { store } from '@/core/state/store'
import type { PeriodRules } from './j4List'

/**
 * Two customers limit their lists to a few days. `shift`: the days between both dates when one of them
 * follows the other. `longest`: the days that a period may have.
 */
const fewDays: Partial<Record<string, { shift: number; longest: number }>> = {
  ED_JUNIPER: { shift: 6, longest: 7 },
  ED_KALMIA: { shift: 2, longest: 3 },
}

const days = () => fewDays[store.systemParams.customVersion ?? '']
const movedBy = (date: string, shift: number, time: string) =>
  `${setDate(getCustomAssignDate(date, shift))} ${time}`

/** The date rules of lists to which the limits of `fewDays` apply. */
export const shortPeriod: PeriodRules = {
  startFor(end = '') {
    const few = days()
    return few ? movedBy(end, -few.shift, '00:00') : orderFilterStartDate(end || undefined)
  },
  endFor(begin) {
    const few = days()
    return few ? movedBy(begin, few.shift, '23:59') : orderFilterDate(begin)
  },
  holds(begin, end) {
    const few = days()
    return few ? compareDateRange(begin, end, few.longest) : orderFilterRangeDate(begin, end)
  },
}

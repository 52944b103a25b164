import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { orderFilterDate, orderFilterEndDate, orderFilterRangeDate, orderFilterStartDate } from './listDates'
import { store } from './store'

beforeEach(() => vi.useFakeTimers({ now: new Date(2023, 2, 31, 9, 30) }))
afterEach(() => {
  vi.useRealTimers()
  store.SETSTATE({ systemParams: {} })
})

describe('the date filter of a list', () => {
  it('spans a month', () => {
    expect([orderFilterStartDate(), orderFilterEndDate()]).toEqual(['2023-02-28 00:00', '2023-03-31 23:59'])
    expect(orderFilterDate('2023-01-31 00:00')).toBe('2023-02-28 23:59')
    expect(orderFilterRangeDate('2023-01-05 00:00', '2023-02-05 00:00')).toBe(true)
    expect(orderFilterRangeDate('2023-01-05 00:00', '2023-02-05 00:01')).toBe(false)
    expect(orderFilterRangeDate('2023-01-05 00:00', '2023-01-04 23:59')).toBe(false)
  })

  it('spans a few days in one edition', () => {
    store.SETSTATE({ systemParams: { customVersion: 'ED_KALMIA' } })
    expect([orderFilterStartDate(), orderFilterEndDate()]).toEqual(['2023-03-29 00:00', '2023-03-31 23:59'])
    expect(orderFilterDate(new Date(2023, 2, 20, 8))).toBe('2023-03-22 00:00')
    expect(orderFilterRangeDate('2023-03-08 10:00', '2023-03-11 10:00')).toBe(true)
    expect(orderFilterRangeDate('2023-03-08 10:00', '2023-03-11 10:01')).toBe(false)
  })
})

/*
 * Checks both directions of the picker: `dateColumns` turns a date into columns cut to the allowed
 * range, and `withValues` turns chosen values back into a date.
 */
import { describe, expect, it } from 'vitest'
import { setDateTime } from '@/core/pure/dates'
import { dateColumns, withValues } from './columns'

const earliest = new Date(2014, 4, 10, 8, 30)
const latest = new Date(2034, 11, 31)

const columnsOf = (date: Date, type: Parameters<typeof dateColumns>[1] = 'datetime') =>
  dateColumns(date, type, earliest, latest)

describe('columns of the date picker', () => {
  it('offers the days of the month, and nothing before the earliest date or after the latest', () => {
    const february = columnsOf(new Date(2024, 1, 10, 8, 5))
    // 2014 to 2034 makes 21 years, and February has 29 days in the leap year 2024.
    expect(february.columns.map((column) => column.length)).toEqual([21, 12, 29, 24, 60])
    expect(february.columns.map((column) => column.at(-1)?.text)).toEqual([
      '2034年',
      '12月',
      '29日',
      '23时',
      '59分',
    ])

    const firstDay = columnsOf(new Date(2014, 4, 10, 8))
    // 8:00 lies before the earliest time, 8:30, so the minutes start at 30.
    expect(firstDay.columns.map((column) => column[0]?.value)).toEqual([2014, 5, 10, 8, 30])

    const lastDay = columnsOf(new Date(2034, 11, 31, 9, 30))
    // The latest date is midnight, which leaves only hour 0 and minute 0: 9:30 moves back to 0:00.
    expect(lastDay.columns.slice(3).map((column) => column.length)).toEqual([1, 1])
    expect(lastDay.date).toEqual(latest)
  })

  it.each([
    ['a month without the day', new Date(2024, 0, 31, 7, 0), [2024, 2, 31, 7, 0], '2024-02-29 07:00:00'],
    ['another hour', new Date(2024, 0, 31, 7, 0), [2024, 1, 31, 23, 59], '2024-01-31 23:59:00'],
  ])('moves to %s', (_, from, values, expected) => {
    // Without the cut to day 29, `Date` would carry 31 February over to 2 March.
    expect(setDateTime(withValues(from, 'datetime', values))).toBe(expected)
  })

  it('offers every time of the day, whatever the earliest and latest date', () => {
    const { columns, values } = columnsOf(new Date(2040, 5, 5, 14, 30), 'time')
    expect(columns.map((column) => column.length)).toEqual([24, 60])
    expect(values).toEqual([14, 30])
  })
})

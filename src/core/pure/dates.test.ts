import { expect, it, vi } from 'vitest'
import {
  addMonth,
  compareDate,
  compareDateRange,
  getCurrentMonthFirst,
  getCurrentMonthLast,
  newDate,
  setDate,
  setDateTime,
  thisMoment,
} from './dates'

it.each([
  ['2023-01-31 14:30', 1, '2023-02-28'],
  ['2024-01-31 14:30', 1, '2024-02-29'],
  ['2023-03-31', -1, '2023-02-28'],
  ['2023-12-15', 1, '2024-01-15'],
  ['2024-01-15', -2, '2023-11-15'],
])('%s and %i months is %s at 00:00', (start, months, end) => {
  expect(setDateTime(addMonth(newDate(start), months))).toBe(`${end} 00:00:00`)
})

it('reads texts as local time and writes them back', () => {
  expect(newDate('2020-01-05').getHours()).toBe(0)
  const date = newDate('2024-03-07 09:05:03')
  expect(setDateTime(date, '时分')).toBe('2024-03-07 09:05')
  expect(setDateTime(date, '年月日时分')).toBe('2024年03月07日 09:05')
  expect(setDate(date, '年月日')).toBe('2024年03月07日')
  expect(setDate(date, 'ios')).toBe('2024/03/07')
})

it('reads timestamps that old servers send as text', () => {
  const time = newDate('2024-03-07 09:05:03').getTime()
  expect([setDate(String(time)), setDateTime(String(time))]).toEqual(['2024-03-07', '2024-03-07 09:05:03'])
  expect(newDate(String(time)).getTime()).toBe(time)
})

it('knows the current month up to its last minute', () => {
  vi.useFakeTimers({ now: new Date(2024, 1, 29, 23, 59) })
  expect([getCurrentMonthFirst(), getCurrentMonthLast()]).toEqual(['2024-02-01', '2024-02-29'])
  vi.useRealTimers()
})

it('compares ranges by the time of day at which they start', () => {
  expect(compareDateRange('2024-03-08 10:00', '2024-03-11 10:00', 3)).toBe(true)
  expect(compareDateRange('2024-03-08 10:00', '2024-03-11 10:01', 3)).toBe(false)
  expect(compareDateRange('2024-03-08 10:00', '2024-03-08 09:59', 3)).toBe(false)
  expect(compareDate('2024-03-08', '2024-03-08')).toBe(true)
  expect(compareDate('2024-03-08', '2024-03-08', true)).toBe(false)
  expect(compareDate('no date', '2024-03-08')).toBe(false)
})

it('never gives a new bill a whole second, which would look like a picked date', () => {
  vi.spyOn(Date, 'now').mockReturnValue(1_766_000_000_000)
  expect(thisMoment() % 1000).toBe(1)
})

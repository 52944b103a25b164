import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { shortPeriod } from './fewDays'

const setEdition = (customVersion: string) => store.SETSTATE({ systemParams: { customVersion } })

beforeEach(() => store.$reset())

it.each([
  ['ED_JUNIPER', '2026-03-01 08:00', '2026-03-10 23:59', '2026-03-07 23:59', '2026-03-04 00:00'],
  ['ED_KALMIA', '2026-03-10 00:00', '2026-03-20 18:00', '2026-03-12 23:59', '2026-03-18 00:00'],
  ['', '2026-01-31 00:00', '2026-03-31 23:59', '2026-02-28 23:59', '2026-02-28 00:00'],
])('moves the other end of a period that is too long (%s)', (edition, begin, end, endFor, startFor) => {
  setEdition(edition)
  expect(shortPeriod.holds(begin, end)).toBe(false)
  expect(shortPeriod.endFor(begin)).toBe(endFor)
  expect(shortPeriod.startFor(end)).toBe(startFor)
})

it('allows a period of up to seven days, counted to the minute', () => {
  setEdition('ED_JUNIPER')
  expect(shortPeriod.holds('2026-03-05 08:00', '2026-03-10 23:59')).toBe(true)
  expect(shortPeriod.holds('2026-03-05 08:00', '2026-03-12 08:01')).toBe(false)
})

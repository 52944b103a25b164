import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { shipmentDates } from './list'
import { byPlaces } from './places'

const setEdition = (customVersion: string) => store.SETSTATE({ systemParams: { customVersion } })

beforeEach(() => store.$reset())

it.each([
  ['ED_JUNIPER', '2026-03-01 08:00', '2026-03-10 23:59', '2026-03-07 23:59', '2026-03-04 00:00'],
  ['ED_KALMIA', '2026-03-10 00:00', '2026-03-20 18:00', '2026-03-12 23:59', '2026-03-18 00:00'],
  ['', '2026-01-31 00:00', '2026-03-31 23:59', '2026-02-28 23:59', '2026-02-28 00:00'],
])('moves the other end of a period that is too long (%s)', (edition, begin, end, endFor, startFor) => {
  setEdition(edition)
  expect(shipmentDates.holds(begin, end)).toBe(false)
  expect(shipmentDates.endFor(begin)).toBe(endFor)
  expect(shipmentDates.startFor(end)).toBe(startFor)
})

it('keeps a period of up to seven days from time to time', () => {
  setEdition('ED_JUNIPER')
  expect(shipmentDates.holds('2026-03-05 08:00', '2026-03-10 23:59')).toBe(true)
  expect(shipmentDates.holds('2026-03-05 08:00', '2026-03-12 08:01')).toBe(false)
})

it('puts the lines of a receiving warehouse together, by the sending one', () => {
  const line = (text: string) => {
    const [out, into] = text
    return { text, outHouseDTO: { id: out }, shopHouseDTO: { id: into } }
  }
  const sorted = byPlaces(['bx', 'ay', 'ax', 'bx', 'by'].map(line))
  expect(sorted.map(({ text }) => text)).toEqual(['bx', 'bx', 'ax', 'by', 'ay'])
})

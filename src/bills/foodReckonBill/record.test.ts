import { expect, test } from 'vitest'
import { daysOf, replaceDays, takePicked, type Line } from './record'

const dayOf = (foodUnitId: string, reckonDate: number): Line => ({
  uuid: `${foodUnitId}${reckonDate}`,
  foodUnitId,
  reckonDate,
})
const order = (lines: readonly Line[]) => lines.map(({ uuid }) => uuid).join(' ')

test('keeps the days of a dish together, and sorts them by date after an edit', () => {
  const first = takePicked([], [dayOf('rice', 2), dayOf('soup', 2)], 2)
  const lines = takePicked(first, [dayOf('cake', 1), dayOf('soup', 1), dayOf('rice', 1)], 1)
  expect(order(lines)).toBe('rice2 rice1 soup2 soup1 cake1')
  replaceDays(lines, [dayOf('soup', 1), dayOf('soup', 2), dayOf('gone', 1)])
  expect(order(lines)).toBe('rice2 rice1 soup1 soup2 cake1')
})

test('reads the days of a dish from servers that send dates as strings', () => {
  const today = new Date(2026, 0, 9)
  const days = [today.getTime(), '2026-01-09 00:00:00'].map((reckonDate) => ({ reckonDate }) as Line)
  expect(daysOf({ details: days }).map(({ reckonDate }) => reckonDate)).toEqual([+today, +today])
})

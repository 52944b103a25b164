import { expect, it } from 'vitest'
import { auditRight } from './directions'

it.each([
  ['any side', 0, [false, true, true, true], [false, true, true, true]],
  ['that of departure', 1, [false, false, true, true], [false, false, true, true]],
  ['that of arrival', 2, [false, true, false, true], [false, true, false, true]],
  ['the other side', '3', [false, false, true, true], [false, true, false, true]],
])('lets %s audit a transfer', (_name, way, ofArrivals, ofDepartures) => {
  const rights = (direction: string) =>
    ['0', '1', '2', '3'].map((status) => auditRight(way, status, direction))
  expect([rights('0'), rights('1')]).toEqual([ofArrivals, ofDepartures])
})

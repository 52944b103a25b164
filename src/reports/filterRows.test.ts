import { expect, it } from 'vitest'
import { keepRange } from './filterRows'

it.each([
  ['begin', '2024-03-01', '2024-04-15', '2024-03-01', '2024-04-01'],
  ['begin', '2024-03-01', '2024-04-01', '2024-03-01', '2024-04-01'],
  ['begin', '2024-03-01', '', '2024-03-01', '2024-04-01'],
  ['begin', '2024-03-10', '2024-03-09', '2024-03-10', '2024-04-10'],
  ['end', '2024-05-05', '2024-04-01', '2024-03-01', '2024-04-01'],
  ['end', '', '2024-01-31', '2023-12-31', '2024-01-31'],
] as const)('keeps a range within 31 days of the %s that was picked', (picked, begin, end, first, last) => {
  expect(keepRange({ begin, end }, picked)).toEqual({ begin: first, end: last })
})

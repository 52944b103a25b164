import { expect, test, vi } from 'vitest'
import { barLength, cellText, sumOf } from './cells'
import type { TableColumn } from './columns'

test.each([
  [2.675, '2.68'],
  [1.005, '1.01'],
  [3, '3'],
  ['', '0'],
  ['abc', 'abc'],
])('a cell with 2 decimals shows %j as %j', (value, text) => {
  expect(cellText({ prop: 'amount', decimal: 2 } as TableColumn, { amount: value }, 0)).toBe(text)
})

test('a formatter overrides the decimals, and gets row, column, value and index', () => {
  const formatter = vi.fn(() => 'made')
  const column = { prop: 'amount', decimal: 2, formatter } as unknown as TableColumn
  const row = { amount: 1 }
  expect(cellText(column, row, 7)).toBe('made')
  expect(formatter).toHaveBeenCalledWith(row, column, 1, 7)
})

test('a sum is exact to the decimal, and skips values that are not numbers', () => {
  expect(sumOf([{ n: 0.1 }, { n: '0.2' }, { n: '-' }, {}], 'n')).toBe(0.3)
  expect(sumOf([], 'n')).toBe(0)
})

test('a scroll bar shows the part in view, and never gets too short to see', () => {
  expect([barLength(600, 600), barLength(600, 1200), barLength(600, 2_000_000)]).toEqual([0, 300, 10])
})

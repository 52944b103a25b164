import { beforeEach, describe, expect, it, test, vi } from 'vitest'
import { getReportFormConfig } from '@/core/state/reports'
import { store } from '@/core/state/store'
import {
  fittingWidth,
  frozenAmong,
  searchRows,
  sortRows,
  sumOfColumn,
  withLooks,
  type ReportColumn,
} from './columns'

const column = (code: string, rest: Partial<ReportColumn> = {}): ReportColumn => ({
  code,
  name: code,
  selected: true,
  sum: true,
  ...rest,
})

test('columns are only wider than usual if a figure or sum would be cut', () => {
  const rows = Array.from({ length: 30 }, () => ({
    text: '很'.repeat(40),
    day: '2026-12-24',
    small: 5,
    large: 12345678901.123,
  }))
  const widthOf = (code: string, looks: Partial<ReportColumn>, em = 12) =>
    fittingWidth(column(code, { sum: false, ...looks }), rows, { em, space: 26 })
  expect(widthOf('text', {})).toBe(120)
  expect(widthOf('day', {})).toBe(120)
  expect(widthOf('day', {}, 20)).toBeGreaterThan('2026-12-24'.length * 11 + 26)
  expect(widthOf('small', { decimal: 2, sum: true })).toBe(120)
  const figure = widthOf('large', { decimal: 3 })
  expect(figure).toBeGreaterThan('12345678901.123'.length * 7 + 26)
  expect(widthOf('large', { decimal: 3, sum: true })).toBeGreaterThan(figure + 14)
})

describe('sums', () => {
  const rows = [{ a: 1.005 }, { a: '2.675' }, { a: null }, { a: '缺货' }, {}]

  it.each([
    [2, '3.69'],
    [0, '3.68'],
    [undefined, '3.68'],
  ])('add up cells with %s decimals', (decimal, sum) => {
    const warned = vi.spyOn(console, 'warn').mockReturnValue()
    expect(sumOfColumn([column('a', { decimal })], rows, 'a')).toBe(sum)
    expect(warned).toHaveBeenCalledTimes(decimal === undefined ? 1 : 0)
  })

  it('add up thousands of rows without binary rounding errors', () => {
    const many = Array.from({ length: 50_000 }, () => ({ a: 0.1 }))
    expect(sumOfColumn([column('a', { decimal: 2 })], many, 'a')).toBe('5000')
  })
})

it('sorts numbers by value, before text, and keeps the order of equal rows', () => {
  const rows = [10, '9', '乙', undefined, '甲', -1.5, '9', '-'].map((a, index) => ({ a, index }))
  const order = (mark: 'up' | 'down') => sortRows(rows, { code: 'a', mark }).map(({ index }) => index)
  expect(order('up')).toEqual([5, 3, 1, 6, 0, 7, 4, 2])
  expect(order('down')).toEqual([2, 4, 7, 0, 1, 6, 3, 5])
})

it('finds text in any of the fields; an empty text finds rows with a value in one of them', () => {
  const rows = [{ name: 'Pork 五花肉' }, { shop: 'pork shop' }, { other: 'pork' }, { name: '' }]
  expect(searchRows(rows, ['name', 'shop'], 'PORK')).toEqual(rows.slice(0, 2))
  expect(searchRows(rows, ['name', 'shop'], '')).toEqual(rows.slice(0, 2))
})

it('freezes the first wanted column that is visible, else the first visible one', () => {
  const columns = [column('a', { selected: false }), column('b'), column('c')]
  expect(frozenAmong(columns, 'c', 'b')).toBe('c')
  expect(frozenAmong(columns, 'a', 'c')).toBe('c')
  expect(frozenAmong(columns, undefined, 'a')).toBe('b')
  expect(frozenAmong([])).toBe('')
})

describe('formats', () => {
  beforeEach(() => store.$patch({ sysPointSize: 3, sysMoneyPointSize: 1 }))

  it('come from the catalogue', () => {
    const record = getReportFormConfig('mdgl010')
    if (!record) throw new Error('not in the catalogue')
    const codes = ['busUnitAmount', 'price', 'sysBillCode', 'workDate']
    const looks = withLooks(
      codes.map((code) => column(code)),
      record,
    )
    expect(looks.map(({ decimal, width }) => [decimal, width])).toEqual([
      [3, undefined],
      [1, undefined],
      [undefined, 200],
      [undefined, undefined],
    ])
  })
})

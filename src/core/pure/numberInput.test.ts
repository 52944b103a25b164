import { expect, test } from 'vitest'
import { clampNumber, cleanNumber, fillNumber, typeNumber, type NumberLimits } from './numberInput'

const money: NumberLimits = { pointSize: '2', intLength: 8 }

test.each<[string, string | undefined, string | undefined, NumberLimits?]>([
  // typed text, result in a plain box, result in a box that always holds a number
  ['12.34', '12.34', '12.34'],
  ['12.345', undefined, undefined],
  ['12.', '12.', '12.', {}],
  ['12.3', undefined, undefined, {}],
  ['12345678', '12345678', '12345678'],
  ['123456789', undefined, undefined],
  ['912345678.5', '912345678.5', '912345678.5'],
  ['007', '007', '7'],
  ['', '', '0'],
  ['.', '0.', '0.'],
  ['.5', undefined, '0.5'],
  ['1.2.3', undefined, '1.2'],
  ['-', '-', '0'],
  ['-5', '-5', '-5'],
  ['-0.5', undefined, undefined],
  ['5-3', undefined, undefined],
  ['￥1,200.50 元', '1200.50', '1200.50'],
  ['１２。５', '12.5', '12.5'],
  ['5.7', '5', '5', { integer: true }],
  ['5.', '5.', '5.', { integer: true }],
  ['1.23456789', '1.23456789', '1.23456789', { pointSize: null }],
])('%j typed', (typed, plain, filled, limits = money) => {
  expect(typeNumber(typed, limits)).toBe(plain)
  expect(typeNumber(fillNumber(typed), limits)).toBe(filled)
})

test('reads any value as a number and brings it into its range', () => {
  expect(['', null, undefined, '-', NaN, '1.2.3', 1e-7].map((value) => cleanNumber(value))).toEqual([
    0, 0, 0, 0, 0, 1.2, 1e-7,
  ])
  expect(clampNumber('-5', {})).toBe(0)
  expect(clampNumber('250', { min: '1', max: '200' })).toBe(200)
  expect(clampNumber(3, { min: 5, max: 1 })).toBe(5)
})

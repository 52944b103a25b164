import { expect, it } from 'vitest'
import {
  checkNumberPoint,
  formatNumByPoint,
  isEqualNumberString,
  readNumber,
  toFixedParseNumber,
  toFixedZPX,
  unitFactor,
} from './numbers'

it.each([
  [1.005, 2, '1.01'],
  [2.675, 2, '2.68'],
  [-2.675, 2, '-2.67'],
  [2.5, 0, '3'],
  [-2.5, 0, '-2'],
  [0.1 + 0.2, 2, '0.30'],
  [-0.004, 2, '0.00'],
  [99999999, 2, '99999999.00'],
  ['12.3456', 3, '12.346'],
  ['', 2, '0.00'],
  ['amount', 2, '0.00'],
  [undefined, 2, '0.00'],
  [1 / 0, 2, '0.00'],
])('rounds %s at %i decimals to %s', (value, digits, text) => {
  expect(toFixedZPX(value, digits)).toBe(text)
  expect(toFixedParseNumber(value, digits)).toBe(Number(text))
})

it('returns numbers without trailing zeros when padding is off', () => {
  expect(toFixedZPX(3.1, 2, false)).toBe('3.1')
  expect(toFixedZPX(3, 2, false)).toBe('3')
})

it('reads numbers from half-typed text and text with other characters', () => {
  expect(['12abc', '5.', '', null, undefined, '-'].map(readNumber)).toEqual([12, 5, 0, 0, 0, 0])
  expect(isEqualNumberString('2.50', 2.5)).toBe(true)
  expect(isEqualNumberString('', '')).toBe(false)
})

it('cuts surplus decimals without rounding', () => {
  expect(formatNumByPoint(1.239, 2)).toBe(1.23)
  expect(formatNumByPoint('1.2', 2)).toBe('1.2')
  expect(checkNumberPoint('1.', 0)).toBe(true)
})

it('uses the factor 1 for a unit without a value', () => {
  const box = { value: 12 }
  expect([unitFactor(box, { value: 1 }), unitFactor({}, box), unitFactor(box, null)]).toEqual([12, 1, 1])
})

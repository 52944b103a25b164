import { expect, test } from 'vitest'
import { differenceOf } from './counting'

const bottle = { id: 'bottle', value: 1 }
const box = { id: 'box', value: 12 }
const counts = { busUnitAmount: '2', checkUnitAmount: 3, accountAmount: 10 }

test.each([
  ['in the unit of the books', { goodsBusUnit: bottle, goodsCheckUnit: box }, 28],
  ['with decimals', { goodsBusUnit: { ...box, value: 7 }, goodsCheckUnit: bottle }, -7.57],
  ['unconverted without that unit', { goodsCheckUnit: box }, -5],
  ['unconverted where that unit has no size', { goodsBusUnit: { value: 0 }, goodsCheckUnit: box }, -5],
  ['without an amount that has no unit', { goodsBusUnit: bottle }, -8],
])('gives the difference %s', (_what, units, difference) => {
  expect(differenceOf({ ...units, ...counts }, 2)).toBe(difference)
})

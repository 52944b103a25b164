import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import type { BillLine } from '../../lines'
import { pricePair } from './pricePair'

interface Line extends BillLine {
  net?: number | string
  gross?: number | string
  rate?: number | string
  giftFlag?: boolean
  inMoney?: number
}
const pair = pricePair<Line>({ net: 'net', gross: 'gross', rate: 'rate' })

beforeEach(() => store.SETSTATE({ sysPointSize: 2 }))

it.each<[string, Partial<Line>, (line: Line) => unknown, Partial<Line>]>([
  ['the gross price follows', { net: '8.85', rate: 0.13 }, pair.typeNet, { gross: 10 }],
  ['the net price follows', { gross: 10, rate: 0.13 }, pair.typeGross, { net: 8.85 }],
  ['an empty rate is none', { net: 3, rate: '' }, pair.typeNet, { gross: 3 }],
  ['a missing price is 0', { rate: 0.13 }, pair.typeGross, { net: 0 }],
  [
    'a new rate keeps the gross price',
    { gross: 10, net: 10, rate: '' },
    (line) => pair.changeRate(line, 0.13),
    { gross: 10, net: 8.85, rate: 0.13 },
  ],
  [
    'another unit scales both',
    { gross: 11.3, net: 10, rate: 0.13 },
    (line) => pair.scale(line, 12),
    { gross: 135.6, net: 120 },
  ],
  [
    'a unit that is taken back restores both',
    { gross: 0.05, net: 0.04, rate: 0.13 },
    (line) => [1 / 12, 12 / 500, 500].forEach((times) => pair.scale(line, times)),
    { gross: 0.05, net: 0.04 },
  ],
  [
    'gifts keep what is typed',
    { gross: 5, net: 1, rate: 0.13, giftFlag: true, inMoney: 9 },
    pair.typeGross,
    { gross: 5, net: 1, inMoney: 0 },
  ],
])('%s', (_case, given, change, expected) => {
  const line: Line = { uuid: '', ...given }
  change(line)
  expect(line).toMatchObject(expected)
})

import { expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { countOne, endCount, startCount, type CountedLine, type ScanCount } from './count'

type Line = CountedLine & { amount: number; money?: number }

const count = {
  amount: 'amount',
  setAmount: (line: Line, amount: number) => Object.assign(line, { amount, money: amount * 2 }),
} as Partial<ScanCount<Line>> as ScanCount<Line>

it.each<[string, Partial<Line>, number | undefined]>([
  ['never counted', {}, undefined],
  ['not counted by scanner', { additional: { redScan: 0 } }, undefined],
  ['counted before', { additional: { redScan: 1 } }, 5],
  ['saved without a mark', { additional: {} }, 5],
])('starts the count of a line that was %s', (_name, fields, expected) => {
  const line: Line = { uuid: 'a', amount: 5, ...fields }
  startCount(line, count)
  expect(line.scanAmount).toBe(expected)
})

it.each<[string, Partial<Line>, Partial<Line>]>([
  ['takes the count', { scanAmount: 3 }, { amount: 3, money: 6, additional: { redScan: 1 } }],
  [
    'keeps the amount at the count 0, with its money',
    { scanAmount: '0', money: 0 },
    { amount: 5, money: 10 },
  ],
  ['leaves an uncounted line alone', { money: 9.99 }, { amount: 5, money: 9.99 }],
  [
    'leaves an unchanged count alone',
    { scanAmount: 5, money: 9.99 },
    { amount: 5, money: 9.99, additional: { redScan: 1 } },
  ],
])('ends the count: %s', (_name, fields, expected) => {
  const line: Line = { uuid: 'a', amount: 5, ...fields }
  endCount(line, count)
  expect(structuredClone(line)).toEqual({ uuid: 'a', ...expected })
})

it('counts exactly, although the line shows rounded amounts', () => {
  store.SETSTATE({ sysPointSize: 2 })
  const box: Line = { uuid: 'a', amount: 0, unitDTO: { value: 12 } }
  const piece: Line = { uuid: '', amount: 0, unitDTO: { value: 1 } }
  countOne(box, piece)
  expect(box.scanAmount).toBe(0.08)
  for (let scan = 1; scan < 12; scan += 1) countOne(box, piece)
  expect(box.scanAmount).toBe(1)

  box.scanAmount = store.maxAmount
  countOne(box, piece)
  expect(box.scanAmount).toBe(store.maxAmount)
})

it('keeps the amount in boxes when a single counted piece rounds to 0', () => {
  store.SETSTATE({ sysPointSize: 0 })
  const boxes: Line = { uuid: 'a', amount: 5, unitDTO: { value: 12 } }
  countOne(boxes, { uuid: '', unitDTO: { value: 1 } })
  endCount(boxes, { ...count, takesZero: true })
  expect(boxes).toMatchObject({ amount: 5, money: 10 })
})

it('sets the amount to 0 with the count, where the family wants it', () => {
  const line: Line = { uuid: 'a', amount: 5, scanAmount: 0 }
  endCount(line, { ...count, takesZero: true })
  expect(line.amount).toBe(0)
})

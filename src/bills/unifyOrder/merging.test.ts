import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { recounted } from '@/bill-common/versions/figures'
import { changeUnit, mergeLines, partsOf } from './merging'
import type { Line } from './record'
import { countOver, receiveOver } from './scans'

const kilogram = { id: 'kg', name: '千克', value: 1 }
const box = { id: 'box', name: '箱', value: 10 }

beforeEach(() => {
  store.$reset()
  store.SETSTATE({ sysPointSize: 2, maxAmount: 99999999, systemParams: { sysOpenAssistUnitAmount: true } })
  store.SET_AUTH_LOCAL_JSON({ billAuth: { distributionInBill: { modifyAmount: {} } }, billSysAuth: {} })
})

/** Makes a line for each pair of amounts. */
const linesOf = (
  ...amounts: (readonly [shipped: number, received: number, more?: Partial<Line>])[]
): Line[] =>
  amounts.map(([rawAmount, busUnitInAmount, more], index) => ({
    uuid: `u${index}`,
    id: String(index),
    goodsDTO: { id: 'rice' },
    unitDTO: kilogram,
    rawAmount,
    busUnitInAmount,
    ...{ price: 2, taxPrice: 3, inMoney: 2 * busUnitInAmount, inMoneyWithTax: 3 * busUnitInAmount },
    ...more,
  }))

/** Merges the lines into one row, and applies the typed values. */
const rowOf = (lines: Line[], typed: Partial<Line>): Line => {
  const [row, other] = mergeLines(lines)
  expect(other).toBeUndefined()
  return { ...(row as Line), ...typed }
}

const result = (lines: Line[]) =>
  lines.map(({ busUnitInAmount, changeType }) => [busUnitInAmount, changeType])

it.each<[string, Line[], number, (string | number | undefined)[][]]>([
  [
    'takes a reduction from the first line',
    linesOf([10, 10], [5, 5]),
    12,
    [
      [7, 'edit'],
      [5, undefined],
    ],
  ],
  [
    'fills a line up to its shipped amount',
    linesOf([10, 7], [5, 5]),
    14,
    [
      [9, 'edit'],
      [5, undefined],
    ],
  ],
  [
    'gives the rest to the next line',
    linesOf([10, 7], [5, 1]),
    13,
    [
      [10, 'edit'],
      [3, 'edit'],
    ],
  ],
  [
    'gives everything to a line without a limit',
    linesOf([10, 7, { autoType: 2 }], [5, 1]),
    14,
    [
      [13, 'edit'],
      [1, undefined],
    ],
  ],
  [
    'changes no line if the amount stays the same',
    linesOf([10, 10], [5, 5]),
    15,
    [
      [10, undefined],
      [5, undefined],
    ],
  ],
])('%s', (_case, lines, busUnitInAmount, expected) => {
  const row = rowOf(lines, { busUnitInAmount })
  expect(result(partsOf(row))).toEqual(expected)
  // Distributing again changes nothing.
  expect(result(partsOf(row))).toEqual(expected)
})

it('merges only live lines of one warehouse and unit, and deletes them with their row', () => {
  const lines = linesOf([5, 5], [5, 5, { changeType: 'del' }], [5, 5], [1, 1, { unitDTO: box }])
  const [row, another] = mergeLines(lines)
  expect(row).toMatchObject({ busUnitInAmount: 10, inMoneyWithTax: 30, taxPrice: 3 })
  expect(another).toMatchObject({ busUnitInAmount: 1 })
  expect(partsOf({ ...(row as Line), changeType: 'del' })).toMatchObject([
    { id: '0', changeType: 'del' },
    { id: '2', changeType: 'del' },
  ])
})

it('distributes a new unit and second amounts over the lines', () => {
  const additional = { assistUnit: '袋', assistUnitAmount: 2, assistUnitOutAmount: 4 }
  const lines = linesOf([20, 20, { additional }], [10, 10, { additional }])
  const row = rowOf(lines, {})
  expect(row.additional).toMatchObject({ assistUnitAmount: 4 })
  changeUnit(row, box)
  row.busUnitInAmount = 2.5
  row.additional = { ...row.additional, assistUnitAmount: 7 }
  expect(partsOf(row)).toMatchObject([
    { busUnitInAmount: 1.5, rawAmount: 2, inMoneyWithTax: 45, additional: { assistUnitAmount: 4 } },
    { busUnitInAmount: 1, rawAmount: 1, inMoneyWithTax: 30, additional: { assistUnitAmount: 3 } },
  ])
})

it('shows the totals that the lines send, while counting and in a unit that leaves a remainder', () => {
  // The 2.225 of each line is sent as 2.23.
  const row = rowOf(linesOf(...Array.from({ length: 3 }, () => [1, 0, { taxPrice: 2.225 }] as const)), {})
  for (let times = 0; times < 3; times++) countOver([row], row)
  expect(row).toMatchObject({ scanAmount: 3, inMoneyWithTax: 6.69 })

  const crate = { id: 'crate', value: 12 }
  const pieces = rowOf(linesOf([7, 7], [7, 7]), {})
  changeUnit(pieces, crate)
  expect(pieces).toMatchObject({ busUnitInAmount: 1.16, inMoneyWithTax: 42 })
  changeUnit(pieces, kilogram)
  expect(pieces).toMatchObject({ busUnitInAmount: 14, inMoneyWithTax: 42 })
})

it('treats a row as counted if all its lines are, and marks them with it', () => {
  const counted = linesOf([10, 10, { additional: { redScan: 1 } }], [5, 5])
  const row = rowOf(counted, {})
  expect([row.additional?.redScan, result(partsOf(row))]).toEqual([
    0,
    [
      [10, undefined],
      [5, undefined],
    ],
  ])
  const scanned = { ...row, additional: { redScan: 1 } }
  recounted.write(scanned, true)
  expect(partsOf(scanned)).toMatchObject(
    [10, 5].map((busUnitInAmount) => ({ busUnitInAmount, changeType: 'edit', additional: { redScan: 1 } })),
  )
  expect(partsOf(scanned).every(recounted.read)).toBe(true)
})

it('counts over all open lines, up to the shipped amount', () => {
  const lines = linesOf([3, 3], [4, 4, { checkFlag: '1' }], [2, 2])
  const [scanned] = linesOf([0, 0]) as [Line]
  const counts = () => lines.map(({ scanAmount = 0 }) => scanAmount)
  let taker: Line | undefined
  for (let times = 0; times < 5; times++) taker = countOver(lines, scanned, taker)
  expect(counts()).toEqual([3, 0, 2])
  expect(() => countOver(lines, scanned, taker)).toThrow()
  expect(counts()).toEqual([3, 0, 2])

  // Ten kilograms make exactly one box.
  const boxes = linesOf([1, 1, { unitDTO: box }])
  for (let times = 0; times < 10; times++) countOver(boxes, scanned)
  expect(boxes).toMatchObject([{ scanAmount: 1 }])
})

it.each<[string, { amount: number; replaces: boolean }, number[] | undefined]>([
  ['adds', { amount: 3, replaces: false }, [5, 2]],
  ['replaces', { amount: 3, replaces: true }, [3, 0]],
  ['refuses, above the shipped total,', { amount: 7, replaces: false }, undefined],
])('%s an amount read by the camera', (_case, amount, expected) => {
  const lines = linesOf([5, 4], [5, 0])
  const [scanned] = linesOf([0, 0]) as [Line]
  if (!expected) expect(() => receiveOver(lines, scanned, amount)).toThrow()
  else receiveOver(lines, scanned, amount)
  expect(lines.map(({ busUnitInAmount }) => busUnitInAmount)).toEqual(expected ?? [4, 0])
})

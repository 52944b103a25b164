import { beforeEach, expect, test } from 'vitest'
import { store } from '@/core/state/store'
import { takeCounted } from './boms'
import { fileCount } from './cameraCount'
import type { Header, Line } from './record'
import { addCount, fileBatch } from './scanning'
import { takeSpoken } from './voice'

const bottle = { id: 'bottle', value: 1 }
const pack = { id: 'pack', value: 6 }
const box = { id: 'box', value: 12 }
const soy = { id: 'soy' }
const merged: Header = { hasSumBatch: true }

const line = (fields: Partial<Line> = {}): Line => ({
  uuid: 'held',
  id: 'saved',
  goodsDTO: soy,
  goodsBusUnit: bottle,
  goodsCheckUnit: box,
  busUnitAmount: 0,
  checkUnitAmount: 0,
  accountAmount: 10,
  ...fields,
})

beforeEach(() => void (store.sysPointSize = 2))

test.each([
  ['in its own unit', box, {}, [0, 1, 2]],
  ['in the unit of the books', bottle, {}, [1, 0, -9]],
  ['in the counting unit, when the line lacks the scanned one', pack, {}, [0, 0.5, -4]],
  ['in the only unit of the line', box, { goodsCheckUnit: undefined }, [12, 0, 2]],
])('counts a scanned unit %s', (_what, unit, fields, result) => {
  const counted = line(fields)
  addCount(counted, unit, merged)
  expect([counted.busUnitAmount, counted.checkUnitAmount, counted.diffAmount]).toEqual(result)
  expect(counted.changeType).toBe('edit')
})

test('adds up pieces to a whole box without rounding errors', () => {
  const counted = line()
  const third = { id: 'piece', value: 0.5 }
  for (let piece = 1; piece <= 24; piece++) addCount(counted, third, merged)
  expect(counted).toMatchObject({ checkUnitAmount: 1, diffAmount: 2 })
})

test.each<[string, Partial<Line>[], Partial<Line>, object[]]>([
  [
    'updates the book amount of a known batch',
    [{ batchCode: 'A' }],
    { id: 'saved', batchCode: 'A', accountAmount: 4 },
    [{ id: 'saved', accountAmount: 4, diffAmount: -4, changeType: 'edit' }],
  ],
  [
    'adds another batch as a new line',
    [{ batchCode: 'A' }],
    { id: 'saved', batchCode: 'B' },
    [{ batchCode: 'A' }, { id: undefined, batchCode: 'B', changeType: 'add' }],
  ],
  [
    'restores the line of a deleted batch',
    [{ batchCode: 'A' }, { id: 'gone', batchCode: 'B', changeType: 'del' }],
    { id: 'gone', batchCode: 'B' },
    [{ batchCode: 'A' }, { id: 'gone', batchCode: 'B', changeType: 'edit' }],
  ],
  ['adds new goods', [], { id: undefined, batchCode: 'A' }, [{ changeType: 'add', accountMoney: 0 }]],
])('a scanned batch %s', (_what, held, scanned, result) => {
  const lines = held.map(line)
  fileBatch(lines, line(scanned), {})
  expect(lines).toMatchObject(result)
})

test('refuses a batch in a unit that no line of its goods uses', () => {
  const lines = [line()]
  expect(() => fileBatch(lines, line({ goodsCheckUnit: pack }), {})).toThrow()
  expect(lines).toHaveLength(1)
})

test.each<[string, Header, boolean, number[], [unknown, unknown]]>([
  ['adds to both amounts', merged, false, [2, 1], [5, 6]],
  ['replaces both amounts', merged, true, [2, 0], [0, 2]],
  ['by plan changes only one amount', { planId: 'plan' }, true, [2], [4, 2]],
])('a count by camera %s', (_what, header, replaces, amounts, result) => {
  const lines = [line({ busUnitAmount: 4, checkUnitAmount: 4 })]
  fileCount(lines, line({ uuid: '' }), { amount: 0, amounts, replaces }, header)
  expect([lines[0]?.busUnitAmount, lines[0]?.checkUnitAmount]).toEqual(result)
  expect(lines[0]?.changeType).toBe('edit')
})

test('does not mark a line as edited when the camera count is the same', () => {
  const lines = [line({ checkUnitAmount: 4 })]
  fileCount(lines, line({ uuid: '' }), { amount: 4, amounts: [4, 0], replaces: true }, merged)
  expect(lines[0]?.changeType).toBeUndefined()
})

test.each([
  ['speech', takeSpoken],
  ['products', takeCounted],
])('counts %s on the live line of goods that were deleted and added again', (_what, take) => {
  const lines = [line({ changeType: 'del' }), line({ id: 'again', uuid: 'again' })]
  take(lines, [line({ id: undefined, uuid: '', checkUnitAmount: 2 })], merged)
  expect(lines).toMatchObject([
    { id: 'saved', changeType: 'del' },
    { id: 'again', changeType: 'edit', checkUnitAmount: 2, diffAmount: 14 },
  ])
})

test('counts spoken goods on the line of their batch', () => {
  const lines = [line({ batchCode: 'A' }), line({ id: 'second', batchCode: 'B' })]
  takeSpoken(lines, [line({ id: undefined, batchCode: 'B', busUnitAmount: 7 })], {})
  expect(lines).toMatchObject([{ batchCode: 'A' }, { id: 'second', busUnitAmount: 7 }])
})

test('adds up what one recording says about the same goods, in each unit', () => {
  const lines = [line({ checkUnitAmount: 9 })]
  const said = (checkUnitAmount: number, goodsCheckUnit: object) =>
    line({ id: undefined, uuid: '', checkUnitAmount, goodsCheckUnit })
  takeSpoken(lines, [said(2, box), said(5, bottle), said(3, pack)], merged)
  expect(lines).toMatchObject([{ id: 'saved', busUnitAmount: 5, checkUnitAmount: 3.5, diffAmount: 37 }])
})

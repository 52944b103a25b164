import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import type { OutBoundLine } from './outBoundLine'
import { lineOfScan, takeScanned, twinOf } from './outBoundScan'

const box = { id: 'box', name: '箱', value: 12 }
const bottle = { id: 'bottle', name: '瓶', value: 1 }

const line = (uuid: string, more: Partial<OutBoundLine> = {}): OutBoundLine => ({
  uuid,
  id: uuid,
  goodsDTO: { id: 'oil' },
  unitDTO: box,
  busUnitOutAmount: 4,
  outAssistAmount: 4,
  ...more,
})

beforeEach(() => store.SETSTATE({ sysPointSize: 2 }))

it.each<[string, Partial<OutBoundLine>, string | undefined]>([
  ['the line in the same unit', { unitDTO: bottle }, 'bottles'],
  ['the line of the same batch', { batchCode: 'P2' }, 'second'],
  ['the first line for an unknown batch', { batchCode: 'P9' }, 'first'],
  ['no removed line', { unitDTO: { id: 'can' } }, undefined],
  ['no line of other goods', { goodsDTO: { id: 'tea' } }, undefined],
])('matches scanned goods to %s', (_name, scanned, expected) => {
  const lines = [
    line('removed', { changeType: 'del' }),
    line('can', { changeType: 'del', unitDTO: { id: 'can' } }),
    line('bottles', { unitDTO: bottle }),
    line('first', { batchCode: 'P1' }),
    line('second', { batchCode: 'P2' }),
  ]
  expect(lineOfScan(lines, line('scanned', scanned))?.uuid).toBe(expected)
})

it.each([
  ['adds up', 3, true, { busUnitOutAmount: 7, outAssistAmount: 7 }],
  ['replaces', 3, false, { busUnitOutAmount: 3, outAssistAmount: 3 }],
  ['keeps the amount when the server sends none', null, false, { busUnitOutAmount: 4, outAssistAmount: 4 }],
  ['stops at the largest amount', 99999999, true, { busUnitOutAmount: 99999999 }],
])('a scan %s', (_name, adviseAmount, adds, expected) => {
  const taker = line('a', { assistUnitFlag: true })
  takeScanned(taker, line('scanned', { adviseAmount, batchCode: 'P2' }), adds)
  expect(taker).toMatchObject({ ...expected, batchCode: 'P2' })
})

it('returns a new line for another batch', () => {
  const first = line('a', { batchCode: 'P1' })
  const twin = twinOf(first)
  expect(twin).toMatchObject({ id: undefined, changeType: 'add', busUnitOutAmount: 0 })
  expect(twin.uuid).not.toBe(first.uuid)
})

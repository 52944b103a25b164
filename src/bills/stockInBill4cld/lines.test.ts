import { beforeEach, expect, it } from 'vitest'
import { findUnfilled } from '@/bill-common/cloud/appendedLines'
import { changesOf } from '@/bill-common/lines'
import { store } from '@/core/state/store'
import { joinLine } from './cameraScan'
import { stockInBill4cld, type Line } from './family'
import { calculation, followAssist } from './lineRules'
import { lineFor, receive } from './searchScan'

const house = { id: 'h1', name: '蔬菜库' }
const box = { id: 'box', name: '箱', value: 12 }
const piece = { id: 'piece', name: '个', value: 1 }

const line = (more: Partial<Line> = {}): Line => ({
  uuid: String(more.id),
  goodsDTO: { id: 'milk' },
  unitDTO: box,
  inHouseDTO: house,
  busUnitInAmount: 2,
  price: 60,
  taxPrice: 67.8,
  tax: 0.13,
  ...more,
})

beforeEach(() => {
  store.SETSTATE({ sysPointSize: 2, sysMoneyPointSize: 2 })
  store.ADD_SYSTEM_PARAMS_CLD({ state: { stockIn_sameGoodsFlag: '0' } })
})

const scan = { goodsId: 'milk', unitId: 'box', adviseAmount: 3, batchCode: 'P1' }

it('receives a scanned delivery in a live line, and in a deleted one only if there is no other', () => {
  const removed = line({ id: 'a', changeType: 'del' })
  const live = line({ id: 'b' })
  expect(lineFor(scan, [removed, live])).toBe(live)
  expect(lineFor(scan, [removed, line({ unitDTO: piece })])).toBe(removed)
  const ofBatch = line({ id: 'c', batchCode: 'P1' })
  expect(lineFor(scan, [live, ofBatch])).toBe(ofBatch)

  // The deleted amount doesn't return.
  receive(removed, scan, true)
  expect(removed).toMatchObject({ busUnitInAmount: 3, inMoney: 180, changeType: 'edit', scanFlag: 1 })
  receive(removed, scan, false)
  expect(removed).toMatchObject({ busUnitInAmount: 3, batchCode: 'P1' })
  receive(removed, { ...scan, adviseAmount: undefined }, false)
  expect(removed.busUnitInAmount).toBe(3)

  Object.assign(ofBatch, { assistUnitFlag: true })
  receive(ofBatch, scan, true)
  expect(ofBatch).toMatchObject({ busUnitInAmount: 5, inAssistAmount: 5 })
  live.busUnitInAmount = store.maxAmount
  receive(live, scan, true)
  expect(live.busUnitInAmount).toBe(store.maxAmount)
})

const pieces = line({ unitDTO: piece, price: 5, taxPrice: 5.65, tax: 13 })

it.each<[string, boolean, Line, Partial<Line>]>([
  ['adding in its unit', false, line(), { busUnitInAmount: 7, price: 60, inMoney: 420 }],
  ['replacing the amount', true, line(), { busUnitInAmount: 5, inMoney: 300 }],
  [
    'converting amount and prices to another unit',
    false,
    pieces,
    { busUnitInAmount: 29, price: 5, inMoney: 145 },
  ],
  [
    'replacing it in another unit',
    true,
    pieces,
    { busUnitInAmount: 5, taxPrice: 5.65, inMoneyWithTax: 28.25 },
  ],
])('adds goods from the camera to a line: %s', (_name, replaces, scanned, expected) => {
  const lines = [line({ id: 'other', goodsDTO: { id: 'tea' } }), line({ id: 'a' })]
  joinLine(lines, house, scanned, { amount: 5, replaces })
  expect(lines).toHaveLength(2)
  expect(lines[1]).toMatchObject({ ...expected, unitDTO: scanned.unitDTO, changeType: 'edit' })
})

it.each<[string, Line[]]>([
  ['in an empty warehouse', []],
  ['beside a line in another unit', [line({ id: 'a' })]],
  ['in place of a deleted line', [line({ id: 'a', changeType: 'del', unitDTO: piece })]],
])('makes a new line for goods from the camera: %s', (_name, lines) => {
  store.ADD_SYSTEM_PARAMS_CLD({ state: { stockIn_sameGoodsFlag: '1' } })
  joinLine(lines, house, pieces, { amount: 5, replaces: false })
  expect(lines.at(-1)).toMatchObject({ changeType: 'add', inHouseDTO: house, tax: 0.13, inMoney: 25 })
  expect(changesOf(lines).detailAdd).toHaveLength(1)
})

it('requires amounts on added lines, but not on deleted ones', () => {
  const empty = line({ id: 'a', entryFlag: '3', busUnitInAmount: 0 })
  expect(findUnfilled([{ ...empty, changeType: 'del' }, line({ busUnitInAmount: 0 })])).toBeUndefined()
  expect(findUnfilled([empty])).toBe(empty)
})

it.each([
  ['made by hand', { id: 'b1', createWay: 28, businessTypeDTO: {} }, undefined],
  ['not made by hand', { id: 'b1', createWay: 1, businessTypeDTO: {} }, '3'],
  ['not created yet', { businessTypeDTO: {} }, undefined],
])('marks added lines only on a stored bill that was not made by hand: %s', (_name, header, entryFlag) => {
  const lines = [line({ changeType: 'add' }), line({ id: 'a', changeType: 'edit' })]
  stockInBill4cld.completeLines?.(lines, header)
  expect(lines.map((sent) => sent.entryFlag)).toEqual([entryFlag, undefined])
})

it('reads a rate of 0.5 as half a percent, and sends rates in percent', () => {
  store.SETSTATE({ taxes: [0.005, 0.13].map((tax) => ({ id: tax, tax, name: `${tax}` })) })
  const lines = [13, 0.13, 0.5].map((tax) => line({ tax, price: 100 }))
  for (const arrived of lines) {
    stockInBill4cld.prepareLine?.(arrived, {})
    calculation.changePrice(arrived)
  }
  expect(lines.map(({ inMoneyWithTax }) => inMoneyWithTax)).toEqual([226, 226, 201])
  stockInBill4cld.completeLines?.(lines, {})
  expect(lines.map(({ tax }) => tax)).toEqual([13, 13, 0.5])
})

it('recalculates the second amount, if the parameter says so', () => {
  const goodsDTO = { assistUnitFlag: true, assistUnitRatio: 5 }
  const assistOf = (stockIn_assistUnitSynchroFlag: string) => {
    store.ADD_SYSTEM_PARAMS_CLD({ state: { stockIn_assistUnitSynchroFlag } })
    const typed = line({ goodsDTO, inAssistAmount: 1 })
    followAssist(typed)
    return typed.inAssistAmount
  }
  expect([assistOf('0'), assistOf('1')]).toEqual([4.8, 1])
})

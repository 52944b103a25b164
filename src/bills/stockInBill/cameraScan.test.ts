import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { joinLine, lineToJoin } from './cameraScan'
import type { Line } from './record'

const kitchen = { id: 'kitchen', name: '厨房库' }
const piece = { id: 'piece', value: 1 }

const boxes = (): Line => ({
  uuid: 'boxes',
  id: 'saved',
  goodsDTO: { id: 'soap' },
  unitDTO: { id: 'box', value: 12 },
  inHouseDTO: kitchen,
  busUnitInAmount: 2,
  price: 25,
  taxPrice: 36,
  costTaxPrice: 24,
  outOrderAmount: 1,
})
const pieces = (): Line => ({
  uuid: '',
  goodsDTO: { id: 'soap' },
  unitDTO: piece,
  price: 9,
  taxPrice: 9,
  pricePlanDTO: { price: 2, taxes: 0.125, priceWithTax: 2.25 },
})

const setParams = (systemParams: Record<string, unknown>) => store.SET_STATE_LOCAL_JSON({ systemParams })

beforeEach(() => {
  store.$reset()
  store.SET_STATE_LOCAL_JSON({ sysPointSize: 2 })
})

it.each([
  [
    'adds the amount, and changes to the scanned unit',
    true,
    false,
    { busUnitInAmount: 29, unitDTO: piece, inMoneyWithTax: 87 },
  ],
  [
    'replaces the amount, and changes to the scanned unit',
    true,
    true,
    { busUnitInAmount: 5, price: 2.08, costTaxPrice: 2, outOrderAmount: 12 },
  ],
  [
    'adds the amount, converted into the unit of the line',
    false,
    false,
    { busUnitInAmount: 2.42, taxPrice: 36 },
  ],
  [
    'replaces the amount, converted into the unit of the line',
    false,
    true,
    { busUnitInAmount: 0.42, outOrderAmount: 1 },
  ],
])('%s', (_name, sysStockInChangeUnit, replaces, expected) => {
  setParams({ sysStockInChangeUnit })
  const lines = [boxes()]
  joinLine(lines, kitchen, pieces(), { amount: 5, replaces })
  expect(lines).toMatchObject([{ ...expected, uuid: 'boxes', changeType: 'edit' }])
})

it('makes new lines, and keeps the scanned price for the first goods of a warehouse', () => {
  setParams({ sysStockInSameGoods: true })
  const lines = [boxes()]
  expect(lineToJoin(lines, kitchen, pieces())).toBeUndefined()
  joinLine(lines, kitchen, pieces(), { amount: 5, replaces: false })
  joinLine(lines, { id: 'freezer' }, pieces(), { amount: 1, replaces: false })
  expect(lines.slice(1)).toMatchObject([
    {
      changeType: 'add',
      inHouseDTO: kitchen,
      busUnitInAmount: 5,
      inMoney: 10,
      inMoneyWithTax: 11.25,
      tax: 0.125,
    },
    { changeType: 'add', inHouseDTO: { id: 'freezer' }, inMoneyWithTax: 9 },
  ])
})

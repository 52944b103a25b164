import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { offPlan, priceByPlan } from './pricePlan'
import { orderMoney } from '../orders/supplierOrder'

const box = { id: 'box', value: 12 }
const piece = { id: 'piece', value: 1 }

beforeEach(() => {
  store.$reset()
  store.SETSTATE({ sysPointSize: 2 })
})

it.each([
  ['the lower end', { taxPrice: 9.5 }, undefined],
  ['the upper end', { taxPrice: '10.5' }, undefined],
  ['less', { taxPrice: 9.49 }, '含税单价：请填写 9.5 到 10.5 范围内的数值！'],
  ['more in another unit', { taxPrice: 126.01, unitDTO: box }, '含税单价：请填写 114 到 126 范围内的数值！'],
  ['any price where none is agreed', { taxPrice: 1, getPriceWay: '0' }, undefined],
  ['a free price', { taxPrice: 1, pricePlanDTO: { priceWithTax: 10, priced: false } }, undefined],
])('accepts or refuses %s', (_what, line, refusal) => {
  const pricePlanDTO = { priceWithTax: 10, unit: piece, priced: true, floatRate: 5, downFloatRate: 5 }
  expect(offPlan({ uuid: '', getPriceWay: 1, unitDTO: piece, pricePlanDTO, ...line })).toBe(refusal)
})

it('accepts a fixed price that differs only by rounding', () => {
  const pricePlanDTO = { priceWithTax: 12.35, unit: piece, priced: true }
  const line = { uuid: '', getPriceWay: '1', unitDTO: piece, pricePlanDTO, taxPrice: 12.36 }
  expect(offPlan({ ...line, busUnitAmount: 0.5, moneyWithTax: 6.18 })).toBeUndefined()
  expect(offPlan({ ...line, busUnitAmount: 0.5, moneyWithTax: 6.25 })).toContain('12.35 到 12.35')
  expect(offPlan({ ...line, busUnitAmount: 1, moneyWithTax: 12.36 })).toContain('12.35 到 12.35')
  expect(offPlan({ ...line, busUnitAmount: 0, moneyWithTax: 0 })).toContain('12.35 到 12.35')
})

it('accepts a fixed price that was converted to another unit, also after the bill is read again', () => {
  const pricePlanDTO = { priceWithTax: 4.71, unit: piece, priced: true }
  const cans = { uuid: '', getPriceWay: '1', unitDTO: piece, pricePlanDTO, taxPrice: 4.71 }
  const line = { ...cans, busUnitAmount: 7, moneyWithTax: 32.97 }
  orderMoney.changeUnit(line, box)
  expect(line).toMatchObject({ busUnitAmount: 0.58, taxPrice: 56.84, moneyWithTax: 32.97 })
  expect(offPlan(line)).toBeUndefined()
  expect(offPlan(JSON.parse(JSON.stringify(line)) as typeof line)).toBeUndefined()
})

it('accepts the price that it has set itself, in a unit in which the rounding of the plan’s price shows', () => {
  const pricePlanDTO = { priceWithTax: 2.616, unit: piece, priced: true }
  const goodsDTO = { id: 'oil', unitsId: 'box', unitName: '箱', unitValue: 20, barCodeFlag: '0' }
  const line = priceByPlan({ uuid: '', getPriceWay: '1', goodsDTO, pricePlanDTO })
  expect(line).toMatchObject({ taxPrice: 52.4 })
  expect(offPlan(line)).toBeUndefined()
  expect(offPlan({ ...line, taxPrice: 52.41 })).toContain('52.32 到 52.4')
})

it('keeps the unit of goods whose plan names none', () => {
  const row = { uuid: '', unitDTO: piece, pricePlanDTO: { priceWithTax: 4.71, unit: null } }
  expect(priceByPlan(row)).toMatchObject({ unitDTO: piece, taxPrice: 4.71 })
})

it('offers goods at their plan’s price, converted to their own unit where the plan has another one', () => {
  const plan = { price: 120, taxes: 0.065, priceWithTax: 127.8, unit: box }
  const goodsDTO = { id: 'oil', unitsId: 'bottle', unitName: '瓶', unitValue: 1, barCodeFlag: '0' }
  const row = { uuid: '', goodsDTO, pricePlanDTO: plan }
  expect(priceByPlan(row)).toMatchObject({ price: 120, tax: 0.065, taxPrice: 127.8, unitDTO: box })
  const unitDTO = { id: 'bottle', name: '瓶', value: 1 }
  expect(priceByPlan({ ...row, getPriceWay: '1' })).toMatchObject({ price: 10, taxPrice: 10.65, unitDTO })
  expect(priceByPlan({ uuid: '', price: 3 })).toMatchObject({ price: 0, tax: 0, taxPrice: 0 })
})

import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { changeRate, money } from './lineMoney'
import type { Line } from './record'

beforeEach(() => {
  store.$reset()
  store.SETSTATE({ sysPointSize: 2, systemParams: { customVersion: 'ED_ELDER' } })
})

const line = (fields: Partial<Line>): Line => ({ uuid: '1', busUnitInAmount: 10, ...fields })

it.each([
  ['1', 9, 91],
  ['2', 8.2568807, 91.7431193],
  ['7', 0, 100],
])('taxes farm produce of kind "%s"', (cropsSign, tax, net) => {
  const produce = line({ tax: 0.09, inMoneyWithTax: 100, additional: { cropsSign } })
  money.edit(produce, 'moneyWithTax')
  expect(produce.taxInMoney).toBeCloseTo(tax)
  expect(produce.inMoney).toBeCloseTo(net)
  expect(produce.price).toBeCloseTo(net / 10)

  const { price } = produce
  produce.busUnitInAmount = 0
  money.changeAmount(produce)
  expect(produce).toMatchObject({ price, taxPrice: 10, inMoney: 0, inMoneyWithTax: 0, taxInMoney: 0 })
})

it('keeps the price with tax when the rate changes', () => {
  const goods = line({ tax: 0.13, taxPrice: 10.6 })
  changeRate(goods, 0.06)
  expect(goods).toMatchObject({ taxPrice: 10.6, price: 10, inMoney: 100, inMoneyWithTax: 106, taxInMoney: 6 })
})

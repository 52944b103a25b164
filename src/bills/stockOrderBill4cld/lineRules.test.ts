import { beforeEach, expect, it } from 'vitest'
import type { InBoundLine } from '@/bill-common/cloud/inBoundLine'
import { store } from '@/core/state/store'
import { calculation, followAssist, goodsPicker } from './lineRules'

const grant = (...codes: string[]) =>
  store.SET_AUTH_LOCAL_JSON({
    billAuth: { stockOrderBill4cld: Object.fromEntries(codes.map((code) => [code, {}])) },
  })

const line = (more: Partial<InBoundLine> = {}): InBoundLine => ({
  uuid: '1',
  busUnitInAmount: 2,
  price: 10,
  tax: 0.13,
  unitDTO: { id: 'piece', value: 1 },
  ...more,
})

beforeEach(() => store.SETSTATE({ sysPointSize: 2, sysMoneyPointSize: 2 }))

it.each([
  ['on top of the net money', [], { inMoneyWithTax: 22.6, taxPrice: 11.3, taxInMoney: 2.6 }],
  ['a share of the gross money', ['priceInTax'], { inMoneyWithTax: 22.99, taxPrice: 11.5, taxInMoney: 2.99 }],
])('calculates the tax as %s, in the editor and after a change of the unit', (_name, codes, expected) => {
  grant(...codes)
  const priced = line()
  calculation.changePrice(priced)
  expect(priced).toMatchObject({ inMoney: 20, ...expected })

  const boxed = line({ price: 1 })
  goodsPicker({}, {}).changeUnit?.(boxed, { id: 'box', value: 10 })
  expect(boxed).toMatchObject({ price: 10, inMoney: 20, inMoneyWithTax: expected.inMoneyWithTax })
})

it('recalculates the second amount from the first, but not when the unit changes', () => {
  const goodsDTO = { assistUnitFlag: true, assistUnitRatio: 6 }
  const boxed = line({ goodsDTO, busUnitInAmount: 2.5, unitDTO: { id: 'box', value: 12 } })
  followAssist(boxed)
  expect(boxed.inAssistAmount).toBe(5)
  calculation.changeUnit(boxed, { value: 1 })
  expect(boxed).toMatchObject({ inAssistAmount: 5, busUnitInAmount: 2.5 })
})

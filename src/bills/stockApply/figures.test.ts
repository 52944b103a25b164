import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { changeAmount, changeRate, changeUnit, readLine, takeFigure } from './figures'
import type { Line } from './record'

beforeEach(() => (store.sysPointSize = 2))

const line = (fields: Partial<Line>): Line => ({ uuid: '1', ...fields })

it('calculates the other reference figures from the typed one', () => {
  const thirteen = { busUnitAmount: 3, consultTax: 0.13 }
  const byPrice = line(thirteen)
  takeFigure(byPrice, 'price', '2')
  expect(byPrice).toMatchObject({
    consultMoney: 6,
    showTaxPrice: 2.26,
    showInMoneyWithTax: 6.78,
    showTaxInMoney: 0.78,
  })

  const byMoney = line(thirteen)
  takeFigure(byMoney, 'money', 10)
  // Only the figures for the screen are rounded.
  expect(byMoney.consultPrice).toBeCloseTo(10 / 3, 8)
  expect(byMoney).toMatchObject({ showPrice: 3.33, consultMoney: 10, consultTaxMoney: 1.3 })
  takeFigure(byMoney, 'money', 0)
  expect(byMoney).toMatchObject({ showPrice: 3.33, showInMoney: 0, showInMoneyWithTax: 0, showTaxInMoney: 0 })

  const byGross = line({ busUnitAmount: 10, consultTax: 0.13 })
  takeFigure(byGross, 'moneyWithTax', 226)
  expect(byGross).toMatchObject({ showTaxPrice: 22.6, showInMoney: 200, showPrice: 20, consultTaxMoney: 26 })
  changeRate(byGross, 0.09)
  expect(byGross).toMatchObject({ showTaxPrice: 22.6, showInMoneyWithTax: 226, showPrice: 20.73 })

  const gift = line({ ...thirteen, giftFlag: true })
  takeFigure(gift, 'taxPrice', 5)
  expect(gift).toMatchObject({ consultMoney: 0, consultMoneyWithTax: 0, consultTaxMoney: 0 })
})

it('leaves missing figures out, and converts the others when the unit changes', () => {
  const unpriced = line({ busUnitAmount: 3, consultPrice: null, consultMoney: null })
  readLine(unpriced)
  changeUnit(unpriced, { id: 'box', value: 10 })
  changeAmount(Object.assign(unpriced, { busUnitAmount: 4 }))
  changeRate(unpriced, 0.13)
  expect([unpriced.consultPrice, unpriced.consultMoney, unpriced.consultTaxPrice]).toEqual([
    null,
    null,
    undefined,
  ])

  const priced = line({ busUnitAmount: 3, consultMoney: 6, consultMoneyWithTax: 6.78, unitDTO: { value: 1 } })
  readLine(priced)
  changeUnit(priced, { id: 'box', value: 10 })
  expect(priced).toMatchObject({ busUnitAmount: 3, showPrice: 20, showInMoney: 60, consultTaxPrice: 22.6 })
  changeAmount(Object.assign(priced, { busUnitAmount: '4' }))
  expect(priced).toMatchObject({
    consultMoney: 80,
    consultMoneyWithTax: 90.4,
    consultTaxMoney: 10.4,
    showInMoney: 80,
  })
})

it('keeps free goods and gifts free when their amount changes', () => {
  const free = { busUnitAmount: 3, consultPrice: 40, consultMoney: 0, consultTaxPrice: 45.2 }
  const lines = [line(free), line({ ...free, giftFlag: true })] as const
  lines.forEach(readLine)
  takeFigure(lines[1], 'price', 40)
  for (const more of lines) changeAmount(Object.assign(more, { busUnitAmount: '4' }))
  expect(lines).toMatchObject([
    { showPrice: 0, showInMoney: 0 },
    { showPrice: 40, showInMoney: 0, showInMoneyWithTax: 0 },
  ])
})

it('keeps the price of goods whose amount was set to 0', () => {
  const priced = line({ busUnitAmount: 3, consultMoney: 120, consultMoneyWithTax: 135.6 })
  readLine(priced)
  changeAmount(Object.assign(priced, { busUnitAmount: 0 }))
  const shown = { showPrice: 40, showTaxPrice: 45.2, showInMoney: 0, showInMoneyWithTax: 0 }
  expect(priced).toMatchObject(shown)
  readLine(priced)
  expect(priced).toMatchObject(shown)
  changeAmount(Object.assign(priced, { busUnitAmount: 2 }))
  expect(priced).toMatchObject({ consultMoney: 80, consultMoneyWithTax: 90.4 })
})

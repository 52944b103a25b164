import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { storeFreight } from '@/bill-common/j4/receipts/freight'
import { changeTax, changeUnit, money, readLine } from './lineMoney'
import type { Line } from './record'

const received = (fields: Partial<Line> = {}): Line => ({ uuid: '', tax: 0.13, ...fields })

const fields = { moneyWithTax: 'inMoneyWithTax', taxPrice: 'taxPrice', price: 'price' } as const

function type(line: Line, field: keyof typeof fields, figure: number): void {
  line[fields[field]] = figure
  money.edit(line, field)
}

const useDecimals = (sysPointSize: number) => store.SET_STATE_LOCAL_JSON({ sysPointSize })

beforeEach(() => {
  store.$reset()
  useDecimals(2)
})

it('recalculates the figures from the edited one', () => {
  const line = received({ price: 2.5, taxPrice: 2.83, scanAmount: 3 })
  money.followAmount(line, 'scanAmount')
  expect(line).toMatchObject({ inMoney: 7.5, inMoneyWithTax: 8.49, taxInMoney: 0.99, price: 2.5 })

  line.busUnitInAmount = 3
  type(line, 'moneyWithTax', 100)
  expect(line).toMatchObject({ taxPrice: 33.33, inMoney: 88.5, price: 29.5, taxInMoney: 11.5 })

  type(line, 'taxPrice', 10)
  expect(line).toMatchObject({ inMoneyWithTax: 30, price: 8.85, inMoney: 26.55, taxInMoney: 3.45 })
})

it('rounds money to the decimals of amounts', () => {
  useDecimals(0)
  const line = received({ busUnitInAmount: 3 })
  type(line, 'moneyWithTax', 100)
  expect(line).toMatchObject({ taxPrice: 33, inMoney: 88, price: 29, taxInMoney: 12 })
})

it('subtracts the freight from the figures, also while goods are scanned', () => {
  const withoutFreight = {
    notFreightTaxPrice: 30.33,
    notFreightMoney: 80.53,
    notFreightPrice: 26.84,
    notFreightMoneyWithTax: 91,
  }
  const line = received({ busUnitInAmount: 3, freightMoney: 9, additional: { redScan: 1 } })
  type(line, 'moneyWithTax', 100)
  expect(line).toMatchObject(withoutFreight)
  storeFreight(line)
  expect(line.additional).toEqual({ ...withoutFreight, freightMoney: 9, redScan: 1 })

  const counted = received({ busUnitInAmount: 0, scanAmount: 2, freightMoney: 0, price: 10, taxPrice: 11.3 })
  money.followAmount(counted, 'scanAmount')
  expect(counted).toMatchObject({ busUnitInAmount: 0, notFreightTaxPrice: 11.3, notFreightPrice: 10 })
})

it('recalculates money and second amount when the amount is set by code', () => {
  store.SET_STATE_LOCAL_JSON({ systemParams: { sysOpenAssistUnitAmount: true, sysAssistAmountRule: 0 } })
  const goodsDTO = { hasAssistUnit: true, assistUnitRatio: 5 }
  const line = received({ goodsDTO, unitDTO: { value: 10 }, price: 2, taxPrice: 2.26 })
  money.setAmount(line, 3)
  expect(line).toMatchObject({ busUnitInAmount: 3, inMoneyWithTax: 6.78, assistUnitAmount: 6 })
})

it('keeps the price with tax when the tax rate changes', () => {
  const line = received({ busUnitInAmount: 3, taxPrice: 33.33, inMoneyWithTax: 100 })
  changeTax(line, 0.09)
  expect(line).toMatchObject({ price: 30.58, inMoney: 91.74, taxInMoney: 8.26, taxPrice: 33.33 })
  expect(line.notFreightMoney).toBe(91.74)

  const counted = received({ busUnitInAmount: 10, scanAmount: 3, taxPrice: 33.33, inMoneyWithTax: 100 })
  changeTax(counted, 0.09)
  expect(counted).toMatchObject({ busUnitInAmount: 10, price: 30.58, inMoney: 91.74 })

  for (const empty of [{ busUnitInAmount: 0 }, { busUnitInAmount: 3, giftFlag: true }]) {
    const unpaid = received({ ...empty, taxPrice: 10.9, price: 9.65, inMoneyWithTax: 0, inMoney: 0 })
    changeTax(unpaid, 0.09)
    expect(unpaid).toMatchObject({ tax: 0.09, price: 10, taxPrice: 10.9, inMoney: 0 })
  }
})

it('makes a line a gift, and undoes it', () => {
  const line = received({ busUnitInAmount: 2, freightMoney: 10 })
  type(line, 'price', 10)
  line.giftFlag = true
  money.changeGift(line)
  expect(line).toMatchObject({ inMoney: 0, inMoneyWithTax: 0, taxInMoney: 0, price: 10, taxPrice: 11.3 })
  expect(line).toMatchObject({ freightMoney: 0, notFreightMoney: 0, notFreightMoneyWithTax: 0 })

  line.giftFlag = false
  money.changeGift(line)
  expect(line).toMatchObject({ inMoney: 20, inMoneyWithTax: 22.6, notFreightMoneyWithTax: 22.6 })
})

it('converts amounts and prices into another unit', () => {
  const line = received({
    busUnitInAmount: 5,
    unitDTO: { value: 10 },
    price: 20,
    taxPrice: 22.6,
    inMoneyWithTax: 113,
    outOrderAmount: 2,
    costTaxPrice: 11,
  })
  changeUnit(line, { value: 1 })
  expect(line).toMatchObject({ busUnitInAmount: 50, inMoneyWithTax: 113, taxPrice: 2.26, price: 2 })
  expect(line).toMatchObject({ outOrderAmount: 20, costTaxPrice: 11, notFreightPrice: 2 })

  const empty = received({ busUnitInAmount: 0, unitDTO: { value: 1 }, taxPrice: 12, costTaxPrice: 11 })
  changeUnit(empty, { value: 6 })
  expect(empty).toMatchObject({ taxPrice: 72, costTaxPrice: 66 })
})

it('never writes NaN or Infinity as a price', () => {
  useDecimals(0)
  const line = received({ busUnitInAmount: 1, unitDTO: { value: 1 }, inMoneyWithTax: 20, freightMoney: 5 })
  money.convert(line, { value: 10 })
  line.scanAmount = 0
  money.followAmount(line, 'scanAmount')
  for (const figure of Object.values(line)) {
    if (typeof figure === 'number') expect(figure).toSatisfy(Number.isFinite)
  }
})

it('calculates the prices of a received line from its moneys, if it has any', () => {
  const sent = { busUnitInAmount: 4, inMoney: 10.004, inMoneyWithTax: 11.304, price: 1, taxPrice: 1.13 }
  const withoutFreight = { notFreightMoney: 8, notFreightMoneyWithTax: 9.04 }
  const paid = received({ ...sent, additional: { ...withoutFreight, freightMoney: 2.26 } })
  readLine(paid)
  expect(paid).toMatchObject({ price: 2.5, taxPrice: 2.83, inMoney: 10, inMoneyWithTax: 11.3 })
  expect(paid).toMatchObject({
    ...withoutFreight,
    notFreightPrice: 2,
    notFreightTaxPrice: 2.26,
    freightMoney: 2.26,
  })

  for (const unpaid of [{ giftFlag: true }, { busUnitInAmount: 0 }]) {
    const line = received({ ...sent, ...unpaid })
    readLine(line)
    expect(line).toMatchObject({ price: 1, taxPrice: 1.13, notFreightPrice: 0 })
  }
})

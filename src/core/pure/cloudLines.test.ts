import { describe, expect, it } from 'vitest'
import { cloudLineCalculator, stockTakingCalculator } from './cloudLines'
import { deepCopy } from './records'

const decimals = () => ({ money: 2, amount: 3 })
const order = cloudLineCalculator('stockOrderBill4cld', decimals)
const stockIn = cloudLineCalculator('stockInBill4cld', decimals)

const line = <Fields extends object>(fields: Fields) => ({
  busUnitInAmount: 3,
  price: 2.5,
  inMoney: 7.5,
  tax: 13,
  ...fields,
})

describe('updates the other figures when one field is edited', () => {
  it.each([
    [13, undefined, { inMoneyWithTax: 8.48, taxPrice: 2.83, taxInMoney: 0.98 }],
    [0.13, undefined, { inMoneyWithTax: 8.48, taxPrice: 2.83, taxInMoney: 0.98 }],
    [1, undefined, { inMoneyWithTax: 7.58, taxPrice: 2.53, taxInMoney: 0.08 }],
    [13, 'inTaxes' as const, { inMoneyWithTax: 8.62, taxPrice: 2.87, taxInMoney: 1.12 }],
  ])('the rate %s, mode %s', (tax, mode, result) => {
    const row = line({ tax })
    order.changeTaxes(row, mode)
    expect(row).toMatchObject(result)
  })

  it('the price', () => {
    const row = line({ price: '2.333' })
    order.changePrice(row)
    expect(row).toMatchObject({ inMoney: 7, inMoneyWithTax: 7.91, taxPrice: 2.64, taxInMoney: 0.91 })
  })

  it('the price with tax', () => {
    const row = line({ taxPrice: '2.83', price: 0 })
    order.changePriceWithTax(row)
    expect(row).toMatchObject({ inMoneyWithTax: 8.49, inMoney: 7.51, price: 2.5, taxInMoney: 0.98 })
    expect(row.taxPrice).toBe('2.83')
    order.changePriceWithTax(row, 'inTaxes')
    expect(row).toMatchObject({ inMoneyWithTax: 8.49, inMoney: 7.39, price: 2.46, taxInMoney: 1.1 })
  })

  it('the amount', () => {
    const row = line({ busUnitInAmount: '1.11', taxPrice: 2.83 })
    stockIn.changeAmount(row)
    expect(row).toMatchObject({
      busUnitInAmount: '1.11',
      inMoney: 2.78,
      inMoneyWithTax: 3.14,
      taxInMoney: 0.36,
    })
    expect(row).toMatchObject({ noTransMoney: 2.78, noTransInTaxesMoney: 3.14 })
  })

  it('the money without freight, where the bill has freight', () => {
    const row = line({ noTransMoney: '10.' })
    stockIn.changeMoney(row)
    expect(row).toMatchObject({
      inMoney: 10,
      inMoneyWithTax: 11.3,
      price: 3.33,
      taxPrice: 3.77,
      taxInMoney: 1.3,
    })
    expect(row).toMatchObject({ noTransMoney: '10.', noTransInTaxesMoney: 11.3 })
    Object.assign(row, { noTransInTaxesMoney: '20' })
    stockIn.changeMoneyWithTax(row)
    expect(row).toMatchObject({ inMoneyWithTax: 20, inMoney: 17.7, noTransMoney: 17.7, taxInMoney: 2.3 })
    expect(row).toMatchObject({ noTransInTaxesMoney: '20', price: 5.9, taxPrice: 6.67 })

    const plain = line({ inMoney: '10.' })
    order.changeMoney(plain)
    expect(plain).toMatchObject({ inMoney: '10.', inMoneyWithTax: 11.3, price: 3.33 })
    expect(plain).not.toHaveProperty('noTransMoney')
    const taxed = line({ inMoneyWithTax: '11.' })
    order.changeMoneyWithTax(taxed)
    expect(taxed).toMatchObject({ inMoneyWithTax: '11.', inMoney: 9.73 })
  })
})

it.each([0, '0', '', null])('keeps the prices when the amount is %j', (busUnitInAmount) => {
  const priced = line({ busUnitInAmount, taxPrice: 2.83, price: 0 })
  order.changePriceWithTax(priced)
  expect(priced).toMatchObject({ price: 2.5, inMoney: 0, inMoneyWithTax: 0 })

  const taxed = line({ busUnitInAmount })
  order.changePrice(taxed)
  expect(taxed).toMatchObject({ taxPrice: 2.83, inMoney: 0 })

  const paid = line({ busUnitInAmount, taxPrice: 2.83, inMoney: 10 })
  order.changeMoney(paid)
  expect(paid).toMatchObject({ price: 2.5, taxPrice: 2.83, inMoneyWithTax: 11.3 })
  order.changeMoneyWithTax(paid)
  expect(paid).toMatchObject({ price: 2.5, taxPrice: 2.83, inMoney: 10 })
})

it('converts prices and the planned amount to another unit', () => {
  const row = line({ unitDTO: { value: 2 }, inBusPlanAmount: 30 })
  const box = { value: 20 }
  stockIn.changeUnit(row, box)
  expect(row).toMatchObject({
    price: 25,
    taxPrice: 28.25,
    inMoney: 75,
    inBusPlanAmount: 3,
    busUnitInAmount: 3,
  })
  expect(row).toMatchObject({ unitDTO: box, inMoneyWithTax: 84.75, taxInMoney: 9.75 })

  stockIn.changeUnit(row, { value: null })
  expect(row).toMatchObject({ price: 25, inBusPlanAmount: 3 })
})

it('restores the figures with the old unit, and until then computes totals from the unrounded price', () => {
  const pack = { value: 500 }
  const row = line({
    ...{ busUnitInAmount: 2, price: 7, taxPrice: 7.91, inMoney: 14, inMoneyWithTax: 15.83 },
    unitDTO: pack,
  })
  const before = { ...row }
  order.changeUnit(row, { value: 1 })
  expect(row).toMatchObject({ price: 0.01, inMoney: 0.03 })

  const typed = deepCopy({ ...row, busUnitInAmount: 1001 })
  order.changeAmount(typed)
  expect(typed).toMatchObject({ inMoney: 14.01, inMoneyWithTax: 15.84 })
  order.changeUnit(typed, pack)
  expect(typed).toMatchObject({ price: 7, taxPrice: 7.91 })

  order.changeUnit(row, pack)
  expect(row).toMatchObject(before)
})

it('clears price, totals and tax of a gift, and gives them back when it is none', () => {
  const salesOut = cloudLineCalculator('salesOutBill4cld', decimals)
  const paid = {
    ...{ unitDTO: { value: 1 }, busUnitOutAmount: 3, price: 3.33, taxPrice: 3.77, tax: 0.13 },
    ...{ outMoney: 10, outMoneyWithTax: 11.3, taxOutMoney: 1.3 },
  }
  const row = { ...paid, giftFlag: false }
  const setGift = (giftFlag: boolean) => salesOut.giftChange(Object.assign(row, { giftFlag }))
  setGift(false)
  expect(row).toMatchObject(paid)
  setGift(true)
  expect(row).toMatchObject({ busUnitOutAmount: 3, price: 0, taxPrice: 0, outMoney: 0, tax: 0 })
  expect(row).toMatchObject({ outMoneyWithTax: 0, taxOutMoney: 0 })
  setGift(false)
  expect(row).toMatchObject(paid)

  setGift(true)
  salesOut.changeUnit(row, { value: 10 })
  salesOut.changeAmount(Object.assign(row, { busUnitOutAmount: 2 }))
  salesOut.changeTaxes(Object.assign(row, { tax: 0.065 }))
  expect(row).toMatchObject({ price: 0, outMoney: 0, outMoneyWithTax: 0 })
  setGift(false)
  expect(row).toMatchObject({
    price: 33.3,
    outMoney: 66.6,
    tax: 0.065,
    outMoneyWithTax: 70.93,
    taxOutMoney: 4.33,
  })
})

it('gives goods that were a gift the money for their new amount, also after the way back to their unit', () => {
  const [piece, box] = [{ value: 1 }, { value: 10 }]
  const row = {
    ...line({ busUnitInAmount: 60, inMoney: 150 }),
    taxPrice: 2.83,
    unitDTO: piece,
    giftFlag: true,
  }
  order.giftChange(row)
  order.changeAmount(Object.assign(row, { busUnitInAmount: 4 }))
  order.changeUnit(row, box)
  order.giftChange(Object.assign(row, { giftFlag: false }))
  expect(row).toMatchObject({ busUnitInAmount: 4, price: 25, inMoney: 100 })
  order.changeUnit(row, piece)
  expect(row).toMatchObject({ price: 2.5, inMoney: 10, inMoneyWithTax: 11.32 })
})

it("converts a weight into the line's amount", () => {
  const goodsDTO = { countValue: 2 }
  expect(stockIn.computeAmountByWeight(2.5, { goodsDTO, unitDTO: { value: 3 } })).toBe(1.667)
  const stockTaking = stockTakingCalculator(decimals)
  expect(stockTaking.computeAmountByWeight(2.5, { goodsDTO, busUnitRatio: 1 })).toBe(5)
})

it('finds the difference between count and books, and the count in the second unit', () => {
  const stockTaking = stockTakingCalculator(decimals)
  const counted = {
    busFactAmount1: '2.5',
    busBillAmount1: 3,
    busFactAmount2: 4,
    assistUnitRatio: 1.5,
    assistBillAmount: 1,
  }
  stockTaking.computeAssistAmount(counted)
  stockTaking.computeDiffAmount(counted)
  stockTaking.computeDiffAmount2(counted)
  stockTaking.computeDiffAssistAmount(counted)
  expect(counted).toMatchObject({ busDiffAmount: -0.5, busDiffAmount2: 4 })
  const uncounted = { busBillAmount1: 3, busDiffAmount: 9 }
  stockTaking.computeDiffAmount(uncounted)
  expect(uncounted.busDiffAmount).toBe(0)
  expect(counted).toMatchObject({ assistFactAmount: 1.667, assistDiffAmount: 0.667 })
})

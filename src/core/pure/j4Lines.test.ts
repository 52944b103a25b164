import { expect, it } from 'vitest'
import { j4LineMoney } from './j4Lines'

const money = j4LineMoney(
  {
    amount: 'busUnitInAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'tax',
    money: 'inMoney',
    moneyWithTax: 'inMoneyWithTax',
    taxMoney: 'taxInMoney',
  },
  { digits: () => 2, storeAmount: true },
)

const line = (fields: object = {}) => ({
  busUnitInAmount: 3,
  price: 29.5,
  taxPrice: 33.33,
  tax: 0.13,
  inMoney: 88.5,
  inMoneyWithTax: 100,
  taxInMoney: 11.5,
  unitDTO: { value: 10 },
  ...fields,
})

it('works on the fields that a bill names', () => {
  const row = line()
  money.edit('amount', '4', row)
  expect(row).toMatchObject({ busUnitInAmount: 4, inMoney: 118, inMoneyWithTax: 133.32, taxInMoney: 15.32 })
})

it.each([
  ['keeps the money with tax', {}, { price: 30.58, inMoney: 91.74, taxInMoney: 8.26, taxPrice: 33.33 }],
  ['keeps a price at the amount 0', { busUnitInAmount: 0, inMoneyWithTax: 0 }, { price: 30.58 }],
  ['keeps a price on a gift', { giftFlag: true, inMoneyWithTax: 0 }, { price: 30.58, inMoneyWithTax: 0 }],
])('a new rate %s', (_name, fields, result) => {
  const row = line(fields)
  money.changeRate(row, 0.09)
  expect(row).toMatchObject({ tax: 0.09, ...result })
})

it.each([
  [
    { busUnitInAmount: 5, inMoneyWithTax: 113 },
    1,
    { busUnitInAmount: 50, taxPrice: 2.26, price: 2, inMoney: 100 },
  ],
  [
    { busUnitInAmount: 0, taxPrice: 12, inMoneyWithTax: 0 },
    60,
    { busUnitInAmount: 0, taxPrice: 72, price: 63.72 },
  ],
  [{ giftFlag: true, taxPrice: 12 }, 1, { busUnitInAmount: 30, taxPrice: 1.2, inMoneyWithTax: 0 }],
  // Nothing is left of the amount, so nothing may be left of the money.
  [{ busUnitInAmount: 0.01 }, 100_000, { busUnitInAmount: 0, inMoneyWithTax: 0 }],
  [{ unitDTO: null }, 0, { busUnitInAmount: 3, taxPrice: 33.33 }],
])('a new unit carries %j along', (fields, value, result) => {
  const row = line(fields)
  money.changeUnit(row, { value })
  expect(row).toMatchObject({ unitDTO: { value }, ...result })
})

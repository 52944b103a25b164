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
  money.edit('amount', '1.11', row)
  expect(row).toMatchObject({ busUnitInAmount: 1.11, inMoney: 32.75, inMoneyWithTax: 37, taxInMoney: 4.25 })
})

it.each([
  [
    'keeps the money with tax',
    { busUnitInAmount: 3.33 },
    { price: 27.55, inMoney: 91.74, taxInMoney: 8.26, taxPrice: 33.33 },
  ],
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
    100,
    { busUnitInAmount: 0.5, taxPrice: 226, price: 200, inMoney: 100, inMoneyWithTax: 113 },
  ],
  [
    { busUnitInAmount: 0, taxPrice: 12, inMoneyWithTax: 0 },
    60,
    { busUnitInAmount: 0, taxPrice: 72, price: 63.72 },
  ],
  [{ giftFlag: true, taxPrice: 12 }, 1, { busUnitInAmount: 30, taxPrice: 1.2, price: 1.06, inMoney: 0 }],
  // Nothing is left of the amount, so nothing may be left of the money.
  [{ busUnitInAmount: 0.01 }, 100_000, { busUnitInAmount: 0, inMoneyWithTax: 0 }],
  [{ unitDTO: null }, 0, { busUnitInAmount: 3, taxPrice: 33.33 }],
])('a new unit carries %j along', (fields, value, result) => {
  const row = line(fields)
  money.changeUnit(row, { value })
  expect(row).toMatchObject({ unitDTO: { value }, ...result })
})

import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { deepCopy } from '@/core/pure/records'
import { $qyToast, Stopped } from '@/ui/messages'
import { issueLossMoney } from '../issueLoss/issueLossMoney'
import { j4LineMoney, type J4MoneyRules, type MoneyLine } from './j4LineMoney'

interface Line extends MoneyLine {
  amount?: number | string
  price?: number
  taxPrice?: number
  tax?: number
  money?: number
  moneyWithTax?: number
  taxMoney?: number
  ordered?: number
  costPrice?: number
  costMoney?: number
}

const fields = {
  amount: 'amount',
  price: 'price',
  taxPrice: 'taxPrice',
  rate: 'tax',
  money: 'money',
  moneyWithTax: 'moneyWithTax',
  taxMoney: 'taxMoney',
} as const
const withOptions = (options: J4MoneyRules<Line> = {}) => j4LineMoney<Line>(fields, options)
const money = withOptions()

const pack = { id: 'pack', value: 500 }
const box = { id: 'box', value: 12 }
const piece = { id: 'piece', value: 1 }

const line = (more: Partial<Line> = {}): Line => ({
  amount: 3,
  price: 29.5,
  taxPrice: 33.33,
  tax: 0.13,
  money: 88.5,
  moneyWithTax: 100,
  taxMoney: 11.5,
  unitDTO: pack,
  ...more,
})

beforeEach(() => {
  store.$reset()
  store.SETSTATE({ sysPointSize: 2, sysMoneyPointSize: 2 })
})

it.each<[string, Partial<Line>, Partial<Line>]>([
  ['keeps the money with tax', { amount: 3.33 }, { price: 27.55, money: 91.74, taxMoney: 8.26 }],
  ['keeps a price at the amount 0', { amount: 0, moneyWithTax: 0 }, { price: 30.58 }],
  ['keeps a price without money', { money: 0, moneyWithTax: 0 }, { price: 30.58, moneyWithTax: 0 }],
  ['keeps a price on a gift', { giftFlag: true, moneyWithTax: 0 }, { price: 30.58, moneyWithTax: 0 }],
])('a new rate %s', (_name, given, result) => {
  const row = line(given)
  money.changeRate(row, 0.09)
  expect(row).toMatchObject({ tax: 0.09, taxPrice: 33.33, ...result })
})

it('restores the figures with the former unit, and calculates with exact prices in between', () => {
  const packs = line({ amount: 2, price: 7, taxPrice: 7, tax: 0, money: 14, moneyWithTax: 14, ordered: 3 })
  const { changeUnit, changeAmount } = withOptions({ amounts: ['ordered'] })
  changeUnit(packs, piece)
  expect(packs).toMatchObject({ amount: 1000, price: 0.01, money: 14, ordered: 1500, unitDTO: piece })

  // Popups edit copies of lines.
  const typed = deepCopy(packs)
  changeAmount(Object.assign(typed, { amount: 1001 }))
  expect(typed.money).toBe(14.01)
  changeUnit(packs, pack)
  expect(packs).toMatchObject({ amount: 2, price: 7, taxPrice: 7, money: 14, ordered: 3 })

  const single = { amount: 1, price: 88.5, taxPrice: 100, unitDTO: { value: 1 } }
  const odd = line(single)
  for (const value of [12, 1]) changeUnit(odd, { value })
  expect(odd).toMatchObject(line(single))
})

it.each<[string, Partial<Line>, Partial<Line>]>([
  ['without an amount', { amount: 0, money: 0, moneyWithTax: 0 }, { amount: 0 }],
  ['on a gift', { amount: 3, giftFlag: true, money: 0, moneyWithTax: 0 }, { amount: 1500, money: 0 }],
])('converts prices %s', (_name, given, result) => {
  const row = line({ ...given, price: 500, taxPrice: 565 })
  money.changeUnit(row, piece)
  expect(row).toMatchObject({ price: 1, taxPrice: 1.13, ...result })
})

it('restores the moneys when the former amount is typed again, but not on a gift', () => {
  const row = line({ price: 0, taxPrice: 0 })
  const typeAmount = (amount: number) => money.changeAmount(Object.assign(row, { amount }))
  money.read(row)
  typeAmount(4)
  expect(row).toMatchObject({ money: 118, moneyWithTax: 133.32 })
  typeAmount(3)
  expect(row).toMatchObject({ money: 88.5, moneyWithTax: 100, taxMoney: 11.5 })

  row.giftFlag = true
  money.changeGift(row)
  typeAmount(3)
  expect(row.moneyWithTax).toBe(0)
})

it('keeps the money with tax of goods that were a gift by mistake, also at a new tax rate', () => {
  const row = line()
  money.read(row)
  row.giftFlag = true
  money.changeGift(row)
  money.changeRate(row, 0.06)
  expect(row).toMatchObject({ moneyWithTax: 0, taxPrice: 33.33 })
  row.giftFlag = false
  money.changeGift(row)
  expect(row).toMatchObject({ price: 31.45, money: 94.35, moneyWithTax: 100, taxMoney: 5.65 })
})

it('keeps the money with tax while the amount is empty, and sets it to 0 for an amount of 0', () => {
  const row = line()
  money.read(row)
  const typeAmount = (amount: number | string) => money.changeAmount(Object.assign(row, { amount }))
  typeAmount('')
  expect(row).toMatchObject({ money: 0, moneyWithTax: 100 })
  typeAmount(0)
  expect(row).toMatchObject({ money: 0, moneyWithTax: 0, taxMoney: 0 })
  typeAmount(3)
  expect(row).toMatchObject({ money: 88.5, moneyWithTax: 100, taxMoney: 11.5 })
})

it('takes another unit for the number of the amount, at the prices of that unit', () => {
  const given = { amount: 4, price: 3.2, taxPrice: 3.49, tax: 0.09, money: 12.8, moneyWithTax: 13.96 }
  const row = line({ ...given, unitDTO: piece })
  const { takeUnit } = withOptions({ keepsNet: true })
  takeUnit(row, box)
  expect(row).toMatchObject({ amount: 4, price: 38.4, taxPrice: 41.88, money: 153.6, moneyWithTax: 167.52 })
  takeUnit(row, piece)
  expect(row).toMatchObject({ ...given, unitDTO: piece })
})

it('refuses a unit in which the amount would round to 0', () => {
  const toast = vi.spyOn($qyToast, 'top').mockResolvedValue()
  const row = line({ amount: 2, unitDTO: piece })
  expect(() => money.changeUnit(row, pack)).toThrow(Stopped)
  expect(row).toEqual(line({ amount: 2, unitDTO: piece }))
  expect(toast).toHaveBeenCalledOnce()
})

it('adds up small scanned amounts without rounding losses', () => {
  const row = line({ amount: 0 })
  for (let scan = 0; scan < 500; scan += 1) money.setAmount(row, money.amountOf(row) + 1 / 500)
  expect(row.amount).toBe(1)
})

it.each<[string, number, Partial<Line>, (row: Line) => unknown, Partial<Line>]>([
  [
    'a piece that was scanned into boxes, in pieces',
    2,
    { amount: 0, price: 120, taxPrice: 135.6 },
    (row) => [money.setAmount(row, 1 / 12), money.changeUnit(row, piece)],
    { amount: 1, price: 10, taxPrice: 11.3, money: 10, moneyWithTax: 11.3 },
  ],
  [
    '7 cans as 0.58 crates at a typed price',
    2,
    { amount: 7, unitDTO: piece, tax: 0 },
    (row) => [money.changeUnit(row, box), money.edit(Object.assign(row, { price: 60 }), 'price')],
    { amount: 0.58, price: 60, taxPrice: 60, money: 34.8, moneyWithTax: 34.8 },
  ],
  [
    'one piece as 0.08 of a box',
    2,
    { amount: 1, unitDTO: piece, price: 10, taxPrice: 11.3, money: 10, moneyWithTax: 11.3 },
    (row) => money.changeUnit(row, box),
    { amount: 0.08, price: 125, taxPrice: 141.25, money: 10, moneyWithTax: 11.3 },
  ],
  [
    'by the money with tax in another unit, where rounding separates the two prices',
    2,
    { amount: 24, unitDTO: piece, price: 5.6, taxPrice: 6.11, tax: 0.09, money: 134.4, moneyWithTax: 146.64 },
    (row) => money.changeUnit(row, box),
    { amount: 2, price: 67.27, taxPrice: 73.32, money: 134.53, moneyWithTax: 146.64 },
  ],
  [
    'an amount in a smaller unit that was chosen before it',
    0,
    { amount: 0, price: 9, taxPrice: 10, money: 0, moneyWithTax: 0 },
    (row) => [money.changeUnit(row, piece), money.changeAmount(Object.assign(row, { amount: 24 }))],
    { price: 1, taxPrice: 1, money: 18, moneyWithTax: 20, taxMoney: 2 },
  ],
])('prices %s', (_name, sysPointSize, given, change, result) => {
  store.SETSTATE({ sysPointSize })
  const row = line({ unitDTO: box, money: 0, moneyWithTax: 0, ...given })
  money.read(row)
  change(row)
  expect(row).toMatchObject(result)

  const again = { ...JSON.parse(JSON.stringify(row)) } as Line
  money.read(again)
  expect(again).toMatchObject(result)
})

it.each<[string, J4MoneyRules<Line>, Partial<Line>, Partial<Line>]>([
  ['from the moneys', {}, {}, { price: 33.33, taxPrice: 37.67, money: 100, amount: 3 }],
  ['with decimals of their own', { decimals: 'money' }, {}, { price: 33.333, taxPrice: 37.667 }],
  ['not on a gift', {}, { giftFlag: true }, { price: 1 }],
  ['also on a gift, where these are paid', { pricesGifts: true }, { giftFlag: true }, { price: 33.33 }],
  ['not without an amount', {}, { amount: 0 }, { price: 1 }],
  ['as 0 for free goods', {}, { money: 0 }, { price: 0 }],
  ['as sent for free goods', { freeKeepsPrice: true }, { money: 0 }, { price: 1 }],
])('finds the prices of an arriving line %s', (_name, options, given, result) => {
  store.SETSTATE({ sysMoneyPointSize: 3 })
  const row = line({ price: 1, money: 100, moneyWithTax: 113, ...given })
  withOptions(options).read(row)
  expect(row).toMatchObject(result)
})

it('keeps both moneys in another unit, and the money with tax of a gift, where the rules say so', () => {
  const kept = withOptions({ keepsNet: true, giftKeepsGross: true })
  const row = line({ amount: 1000, money: 88.51 })
  kept.changeUnit(row, { id: 'box', value: 5000 })
  expect(row).toMatchObject({ amount: 100, price: 0.89, taxPrice: 1, money: 88.51, moneyWithTax: 100 })

  const gift = line({ giftFlag: true })
  kept.changeAmount(gift)
  expect(gift).toMatchObject({ money: 0, moneyWithTax: 100 })
})

it('works out the tax from the money without tax after an edit, and keeps it in another unit', () => {
  const { changeAmount, changeUnit } = withOptions({ keepsNet: true, taxesNet: true })
  const row = line({ taxMoney: 11.49 })
  changeUnit(row, piece)
  expect(row).toMatchObject({ amount: 1500, taxMoney: 11.49 })
  changeUnit(row, pack)
  row.amount = 6
  changeAmount(row)
  expect(row).toMatchObject({ money: 177, moneyWithTax: 199.98, taxMoney: 23.01 })
})

it('updates the tax of issued and lost goods when their amount changes', () => {
  const moneys = { outMoney: 20, outMoneyWithTax: 22.6, taxOutMoney: 2.6 }
  const row = { uuid: '', busUnitOutAmount: 2, price: 10, taxPrice: 11.3, tax: 0.13, ...moneys }
  issueLossMoney.changeAmount(Object.assign(row, { busUnitOutAmount: 5 }))
  expect(row).toMatchObject({ outMoney: 50, outMoneyWithTax: 56.5, taxOutMoney: 6.5 })
})

it('updates the cost with unit and amount, also on a gift', () => {
  const cost = j4LineMoney<Line>(
    { amount: 'amount', price: 'costPrice', money: 'costMoney' },
    { paysGifts: true },
  )
  const { changeAmount, changeUnit, read } = withOptions({ cost })
  const row = line({ giftFlag: true, costMoney: 100 })
  read(row)
  expect(row.costPrice).toBe(33.33)
  changeUnit(row, { value: 5000 })
  expect(row).toMatchObject({ amount: 0.3, costPrice: 333.33, costMoney: 100 })
  changeUnit(row, pack)
  changeAmount(Object.assign(row, { amount: 6 }))
  expect(row).toMatchObject({ costPrice: 33.33, costMoney: 199.98 })
})

it('rounds amounts to the decimals of moneys before multiplying, where the server does so', () => {
  store.SETSTATE({ sysPointSize: 3 })
  const row = line({ price: 10 })
  const { setAmount, changeGift, changeUnit } = withOptions({
    decimals: 'money',
    countsInMoneyDecimals: true,
  })
  setAmount(row, 1.235)
  expect(row).toMatchObject({ amount: 1.235, money: 12.4 })

  // They cost as much if they were a gift by mistake, and got another unit meanwhile.
  const gift = line({ price: 10 })
  changeGift(Object.assign(gift, { giftFlag: true }))
  setAmount(gift, 1.235)
  changeUnit(gift, piece)
  changeGift(Object.assign(gift, { giftFlag: false }))
  expect(gift).toMatchObject({ amount: 617.5, money: 12.4 })
})

it.each([12.35, 12.4])(
  'keeps the price when the money %d belongs to the exact or to the rounded amount',
  (sum) => {
    store.SETSTATE({ sysPointSize: 3 })
    const { read, changeAmount } = withOptions({ decimals: 'money', countsInMoneyDecimals: true })
    const row = line({ amount: 1.235, price: 10, taxPrice: 10, tax: 0, money: sum, moneyWithTax: sum })
    read(row)
    expect(row).toMatchObject({ price: 10, money: sum })
    changeAmount(Object.assign(row, { amount: '2.5' }))
    expect(row).toMatchObject({ price: 10, money: 25 })
  },
)

it.each([
  ['leaves moneys that are exact alone', 0, {}],
  ['carries them along with the amount', 1, { amount: 6, money: 177, moneyWithTax: 199.98, taxMoney: 22.98 }],
])('an amount in the second unit %s', (_name, sysAssistAmountRule, result) => {
  store.SETSTATE({ systemParams: { sysOpenAssistUnitAmount: true, sysAssistAmountRule } })
  const goodsDTO = { hasAssistUnit: true, assistUnitRatio: 1000 }
  const row = line({ goodsDTO, assistUnitAmount: 3 })
  money.changeAssist(row)
  expect(row).toMatchObject({ ...line(), ...result })
})

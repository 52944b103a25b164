import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { receiptMoney, roundMoneys, type ReceiptLine } from './receipt'
import { differenceOf } from './receiptRows'

beforeEach(() => {
  store.$reset()
  store.SETSTATE({ sysPointSize: 2 })
})

const line = (fields: Partial<ReceiptLine> = {}): ReceiptLine => ({
  uuid: '1',
  busUnitInAmount: 3,
  price: 10,
  taxPrice: 11.3,
  tax: 0.13,
  ...fields,
})

const money = receiptMoney<ReceiptLine>()

it('keeps all decimals until the moneys are sent', () => {
  const row = line({ inMoneyWithTax: 100 })
  money.edit(row, 'moneyWithTax')
  expect(row.taxPrice).toBeCloseTo(100 / 3, 8)
  row.busUnitInAmount = 6
  money.changeAmount(row)
  expect(row.inMoneyWithTax).toBeCloseTo(200, 7)
  roundMoneys([row])
  expect(row).toMatchObject({ inMoney: 176.99, inMoneyWithTax: 200, taxInMoney: 23.01 })
  // Working out a price repeatedly doesn't change it.
  const priced = line({ taxPrice: 15 })
  for (let times = 0; times < 5; times++) money.changeTaxPrice(priced)
  expect(priced.taxPrice).toBe(15)
})

it('lets the user change amount and price of a gift, but keeps its moneys at 0', () => {
  const gift = line({ giftFlag: true, taxPrice: 22.6 })
  money.changeTaxPrice(gift)
  money.setAmount(gift, 5)
  expect(gift).toMatchObject({
    busUnitInAmount: 5,
    taxPrice: 22.6,
    inMoney: 0,
    inMoneyWithTax: 0,
    taxInMoney: 0,
  })
  expect(gift.price).toBeCloseTo(20)
})

it('finds a difference only where the server says how much was sent', () => {
  expect(differenceOf(line({ rawAmount: 5 }))).toBe(2)
  // The server may send null for any field of a line.
  const unknown = JSON.parse('{"rawAmount": null}') as ReceiptLine
  expect(differenceOf(line(unknown))).toBeUndefined()
})

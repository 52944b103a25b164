import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { Stopped } from '@/ui/messages'
import { scanIntoPicker } from './codes'
import type { Bill, Line } from './record'

const piece = { id: 'piece', value: 1 }
const box = { id: 'box', value: 10 }

const line = (more: Partial<Line> = {}): Line => ({
  id: 'a',
  uuid: 'a',
  goodsDTO: { id: 'g' },
  unitDTO: box,
  busUnitOutAmount: 5,
  price: 100,
  taxPrice: 113,
  sendTaxes: 0.13,
  sendMoney: 500,
  sendMoneyWithTax: 565,
  costPrice: 80,
  outMoney: 400,
  ...more,
})

const scanned = line({ id: undefined, unitDTO: piece, goodsDTO: { id: 'g', countValue: 12 } })

const scan = (picked: Line[], found = scanned) =>
  scanIntoPicker({
    bill: { header: {} } as Bill,
    pair: { out: {}, into: {} },
    find: () => Promise.resolve(found),
  })('6901', picked)

beforeEach(() => {
  store.$reset()
  store.SETSTATE({ sysPointSize: 3, sysMoneyPointSize: 2 })
})

it('sets the amount of a single stored line, converted into its unit', async () => {
  const held = line()
  await scan([held])
  const moneys = { sendMoney: 120, sendMoneyWithTax: 135.6, sendTaxMoney: 15.6, outMoney: 96 }
  expect(held).toMatchObject({ busUnitOutAmount: 1.2, unitDTO: box, ...moneys, changeType: 'edit' })
})

it('changes the first of several lines to the unit of the code, with its prices', async () => {
  const [first, other] = [line(), line({ id: 'b', uuid: 'b' })]
  await scan([first, other])
  const prices = { price: 10, taxPrice: 11.3, costPrice: 8, sendMoney: 120, outMoney: 96 }
  expect(first).toMatchObject({ busUnitOutAmount: 12, unitDTO: piece, ...prices })
  expect(other).toEqual(line({ id: 'b', uuid: 'b' }))
})

it('refuses a code whose amount rounds to 0 in the unit of the line', async () => {
  store.SETSTATE({ sysPointSize: 0 })
  const held = line()
  await expect(scan([held], { ...scanned, goodsDTO: { id: 'g', countValue: 1 } })).rejects.toThrow(Stopped)
  expect(held).toEqual(line())
})

it('does not change weighed lines', async () => {
  const weighed = () => line({ isWeightSign: true })
  const held = weighed()
  await expect(scan([held, line({ uuid: 'b' })])).rejects.toThrow(Stopped)
  expect(held).toEqual(weighed())
})

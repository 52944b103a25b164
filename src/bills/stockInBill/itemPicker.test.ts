import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { joinPicked, priceRow } from './itemPicker'
import type { StockInLine } from './record'

const kitchen = { id: 'h1' }

const line = (uuid: string, fields: Partial<StockInLine> = {}): StockInLine => ({
  uuid,
  goodsDTO: { id: 'rice' },
  inHouseDTO: kitchen,
  busUnitInAmount: 5,
  ...fields,
})

beforeEach(() => store.$reset())

it.each<[string, boolean, StockInLine[], string[]]>([
  ['replaces the line of the same goods', false, [line('a')], ['new']],
  ['keeps a saved line for the next save to delete', false, [line('a', { id: '1' })], ['a del', 'new']],
  ['leaves two lines of the same goods as they are', false, [line('a'), line('b')], ['a', 'b']],
  ['leaves other warehouses alone', false, [line('a', { inHouseDTO: { id: 'h2' } })], ['a', 'new']],
  ['adds beside another batch', true, [line('a', { batchCode: 'B2' }), line('b')], ['a', 'b', 'new']],
  ['replaces the same batch', true, [line('a', { batchCode: 'B1' }), line('b')], ['b', 'new']],
])('a picked line %s', (_does, sysStockInSameGoods, lines, expected) => {
  store.SETSTATE({ systemParams: { sysStockInSameGoods } })
  joinPicked(lines, kitchen, [line('new', { batchCode: 'B1', changeType: 'add' })])
  expect(lines.map(({ uuid, changeType }) => (changeType === 'del' ? `${uuid} del` : uuid))).toEqual(expected)
})

it('offers goods at the price of their plan, in their own unit where the plan has another one', () => {
  store.SETSTATE({ sysPointSize: 2 })
  const plan = { price: 120, taxes: 0.065, priceWithTax: 127.8, unit: { id: 'box', value: 12 } }
  const goodsDTO = { id: 'oil', unitsId: 'bottle', unitName: '瓶', unitValue: 1, barCodeFlag: '0' }
  const offered = line('', { goodsDTO, pricePlanDTO: plan })

  expect(priceRow(offered)).toMatchObject({ price: 120, tax: 0.065, taxPrice: 127.8, unitDTO: { id: 'box' } })
  expect(priceRow({ ...offered, getPriceWay: '1' })).toMatchObject({
    price: 10,
    taxPrice: 10.65,
    unitDTO: { id: 'bottle', name: '瓶', value: 1 },
  })
  expect(priceRow(line('', { price: 3 }))).toMatchObject({ price: 0, tax: 0, taxPrice: 0 })
})

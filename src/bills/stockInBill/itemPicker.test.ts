import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyToast, Stopped } from '@/ui/messages'
import { joinPicked, scannedRow } from './itemPicker'
import type { Line } from './record'

const kitchen = { id: 'h1' }

const line = (uuid: string, fields: Partial<Line> = {}): Line => ({
  uuid,
  goodsDTO: { id: 'rice' },
  inHouseDTO: kitchen,
  busUnitInAmount: 5,
  ...fields,
})

beforeEach(() => store.$reset())

it.each<[string, boolean, Line[], string[]]>([
  ['replaces the line of the same goods', false, [line('a')], ['new']],
  ['marks a stored line of the same goods as deleted', false, [line('a', { id: '1' })], ['a del', 'new']],
  ['replaces no line of another warehouse', false, [line('a', { inHouseDTO: { id: 'h2' } })], ['a', 'new']],
  ['is added beside other batches', true, [line('a', { batchCode: 'B2' }), line('b')], ['a', 'b', 'new']],
  ['replaces the same batch', true, [line('a', { batchCode: 'B1' }), line('b')], ['b', 'new']],
])('a picked line %s', (_does, sysStockInSameGoods, lines, expected) => {
  store.SETSTATE({ systemParams: { sysStockInSameGoods } })
  joinPicked(lines, kitchen, [line('new', { batchCode: 'B1', changeType: 'add' })])
  expect(lines.map(({ uuid, changeType }) => (changeType === 'del' ? `${uuid} del` : uuid))).toEqual(expected)
})

it('refuses picked goods that have two lines, since it is unclear which one to replace', () => {
  const told = vi.spyOn($qyToast, 'fail').mockResolvedValue()
  expect(() => joinPicked([line('a'), line('b')], kitchen, [line('new')])).toThrow(Stopped)
  expect(told).toHaveBeenCalledWith('不能重复添加品项！')
})

it('gives scanned goods a second amount to type, whether they bring one or not', () => {
  const systemParams = { sysOpenAssistUnitAmount: true, sysAssistAmountMustFill: true }
  store.SETSTATE({ systemParams })
  const goodsDTO = { id: 'rice', hasAssistUnit: true, assistUnit: 'sack' }
  const stored = { assistUnit: 'sack', assistUnitAmount: 4 }
  expect(scannedRow(line('a', { goodsDTO, additional: stored })).assistUnitAmount).toBe(4)
  expect(scannedRow(line('a', { goodsDTO, additional: { freightMoney: 0 } })).assistUnitAmount).toBe(1)
})

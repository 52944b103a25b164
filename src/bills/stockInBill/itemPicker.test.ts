import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import type { EditedHouses } from '@/bill-common/line-list/linePopups'
import { $qyToast, Stopped } from '@/ui/messages'
import { openPopups } from '@/ui/popups/popups'
import { editStockInHouses, addPicked, scannedRow } from './itemPicker'
import type { Bill, Line } from './record'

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
  ['is added if it is unclear which line it replaces', false, [line('a'), line('b')], ['a', 'b', 'new']],
  ['replaces no line of another warehouse', false, [line('a', { inHouseDTO: { id: 'h2' } })], ['a', 'new']],
  ['is added beside other batches', true, [line('a', { batchCode: 'B2' }), line('b')], ['a', 'b', 'new']],
  ['replaces the same batch', true, [line('a', { batchCode: 'B1' }), line('b')], ['b', 'new']],
])('a picked line %s', (_does, sysStockInSameGoods, lines, expected) => {
  store.SETSTATE({ systemParams: { sysStockInSameGoods } })
  addPicked(lines, kitchen, [line('new', { batchCode: 'B1', changeType: 'add' })])
  expect(lines.map(({ uuid, changeType }) => (changeType === 'del' ? `${uuid} del` : uuid))).toEqual(expected)
})

it('refuses goods that stand on two lines while they are picked, and not when the picks are lost', async () => {
  const told = vi.spyOn($qyToast, 'fail').mockResolvedValue()
  const lines = [line('a'), line('b')]
  void editStockInHouses({ header: {}, lines, isEditable: () => true } as unknown as Bill)
  const { options } = openPopups.at(-1)?.props as { options: EditedHouses<Line> }
  void options.fill?.(kitchen, lines)
  const { definition } = openPopups.at(-1)?.props as { definition: PickerDefinition<Line> }
  await expect(definition.leave?.(line('new'), false)).rejects.toThrow(Stopped)
  expect(told).toHaveBeenCalledWith('不能重复添加品项！')
  await definition.leave?.(line('none', { busUnitInAmount: 0 }), false)
})

it('gives scanned goods a second amount to type, whether they bring one or not', () => {
  const systemParams = { sysOpenAssistUnitAmount: true, sysAssistAmountMustFill: true }
  store.SETSTATE({ systemParams })
  const goodsDTO = { id: 'rice', hasAssistUnit: true, assistUnit: 'sack' }
  const stored = { assistUnit: 'sack', assistUnitAmount: 4 }
  expect(scannedRow(line('a', { goodsDTO, additional: stored })).assistUnitAmount).toBe(4)
  expect(scannedRow(line('a', { goodsDTO, additional: { freightMoney: 0 } })).assistUnitAmount).toBe(1)
})

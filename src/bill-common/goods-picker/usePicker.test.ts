import { expect, test, vi } from 'vitest'
import { $qyToast, Stopped } from '@/ui/messages'
import type { BillLine } from '../lines'
import type { ClassQuery } from './useClassedList'
import { usePicker } from './usePicker'

interface Line extends BillLine {
  amount: number | string
}

test('waits for the next page of the last search when the user types faster than it arrives', async () => {
  const goods = Array.from({ length: 12 }, (_, index) => ({ goodsDTO: { id: `g${index}` } }) as Line)
  const queries: ClassQuery[] = []
  let release = () => {}
  const picker = usePicker<Line>([], {
    amount: 'amount',
    mayDelete: () => true,
    findClasses: () => Promise.resolve([]),
    findRows: async (query) => {
      const number = queries.push(query)
      // The second page, which the list loads ahead, is slow.
      if (number === 2) await new Promise<void>((resolve) => (release = resolve))
      return goods.slice(query.start, query.start + query.size)
    },
    changeUnit: () => {},
  })
  await picker.list.open()
  await picker.activate(picker.list.data[9])
  await picker.move(1)
  expect([picker.active.value?.goodsDTO?.id, queries.length]).toEqual(['g9', 1])
  void picker.list.loadMore()
  picker.list.type('typed, not searched')
  await picker.move(1)
  release()

  expect(picker.active.value?.goodsDTO?.id).toBe('g10')
  expect(queries.map(({ start, loading, keyword }) => [start, loading, keyword])).toEqual([
    [0, true, ''],
    [10, false, ''],
    [10, true, ''],
  ])
  await picker.move(1)
  await picker.move(1)
  expect(picker.active.value?.goodsDTO?.id).toBe('g11')
  expect(queries).toHaveLength(3)
})

test('asks again for goods that could not be loaded when the user moves on to them', async () => {
  const pageFrom = (start: number) =>
    Array.from({ length: 10 }, (_, index) => ({ goodsDTO: { id: `g${start + index}` } }) as Line)
  const answers = [pageFrom(0), undefined, undefined, pageFrom(10)]
  const picker = usePicker<Line>([], {
    amount: 'amount',
    mayDelete: () => true,
    findClasses: () => Promise.resolve([]),
    findRows: () => {
      const rows = answers.shift()
      return rows ? Promise.resolve(rows) : Promise.reject(new Stopped())
    },
  })
  await picker.list.open()
  await picker.activate(picker.list.data[9])
  await picker.list.loadMore()
  const reached: unknown[] = []
  for (let turn = 0; turn < 2; turn++) {
    await picker.move(1)
    reached.push(picker.active.value?.goodsDTO?.id)
  }
  expect(reached).toEqual(['g9', 'g10'])

  // After a failed search, the old rows stay.
  await picker.list.search()
  await picker.activate(picker.list.data[19])
  answers.push(pageFrom(50))
  await picker.move(1)
  expect(picker.list.data).toHaveLength(20)
})

test('does not change a line that is only opened, or gets the same amount again', async () => {
  const held: Line = { uuid: 'a', id: 'saved', goodsDTO: { id: 'oil' }, amount: 7 }
  const settled: unknown[] = []
  const picker = usePicker<Line>([held, { ...held, uuid: 'b', id: 'b', amount: 0 }], {
    amount: 'amount',
    mayDelete: () => true,
    findClasses: () => Promise.resolve([]),
    findRows: () => Promise.resolve([held]),
    changeUnit: () => {},
    settle: ({ amount }) => settled.push(amount),
  })
  await picker.list.open()
  const [row] = picker.list.data
  await picker.activate(row)
  await picker.activate()
  await picker.activate(row)
  if (picker.active.value) picker.active.value.amount = '7'
  expect([await picker.finish(), settled]).toEqual([[held, { ...held, uuid: 'b', id: 'b', amount: 0 }], []])

  await picker.activate(row)
  if (picker.active.value) picker.active.value.amount = '8'
  expect((await picker.finish())[0]).toMatchObject({ amount: 8, changeType: 'edit' })
})

test('a locked amount can neither be typed nor scanned, and the keypad skips its row', async () => {
  const toast = vi.spyOn($qyToast, 'top').mockResolvedValue()
  const held: Line = { uuid: 'a', id: 'saved', goodsDTO: { id: 'oil' }, amount: 7 }
  const rows = ['tea', 'oil', 'rice'].map((id) => ({ uuid: '', goodsDTO: { id }, amount: 1 }))
  const picker = usePicker<Line>([held], {
    amount: 'amount',
    mayDelete: () => true,
    locks: { amount: () => '已称重' },
    findClasses: () => Promise.resolve([]),
    findRows: () => Promise.resolve(rows),
    changeUnit: () => {},
    scan: () => Promise.resolve(rows[1]),
  })
  await picker.list.open()
  await picker.activate(picker.list.data[0])
  await picker.move(1)
  expect(picker.active.value?.goodsDTO?.id).toBe('rice')

  const [, oil] = picker.list.data
  await expect(picker.activate(oil)).rejects.toBeInstanceOf(Stopped)
  await expect(picker.scan('')).rejects.toBeInstanceOf(Stopped)
  expect(toast).toHaveBeenCalledWith('已称重')
  expect(await picker.finish()).toEqual([held])
})

test('lets the user search, but not go to another row, while a second amount is missing', async () => {
  const rows = ['tea', 'oil'].map((id) => ({ uuid: '', goodsDTO: { id }, amount: 1 }))
  const picker = usePicker<Line>([], {
    amount: 'amount',
    mayDelete: () => true,
    findClasses: () => Promise.resolve([]),
    findRows: () => Promise.resolve(rows),
    changeUnit: () => {},
    leave: (_row, toSearch) => toSearch || Promise.reject(new Stopped()),
  })
  await picker.list.open()
  await picker.activate(picker.list.data[0])
  if (picker.active.value) picker.active.value.amount = '8'
  await expect(picker.activate(picker.list.data[1])).rejects.toBeInstanceOf(Stopped)
  await picker.search()
  expect(picker.active.value).toBeUndefined()
  expect(await picker.finish()).toMatchObject([{ goodsDTO: { id: 'tea' }, amount: 8 }])
})

test('ignores goods that the server repeats after its last page', async () => {
  const goods = Array.from({ length: 10 }, (_, index) => ({ goodsDTO: { id: `g${index}` } }) as Line)
  const picker = usePicker<Line>([], {
    amount: 'amount',
    mayDelete: () => true,
    findClasses: () => Promise.resolve([]),
    findRows: () => Promise.resolve(goods.map((row) => ({ ...row }))),
    changeUnit: () => {},
  })
  await picker.list.open()
  const [row] = picker.list.data
  await picker.activate(row)
  if (picker.active.value) picker.active.value.amount = '8'
  await picker.activate()
  await picker.list.loadMore()
  expect([picker.list.data.length, picker.list.loadFinished]).toEqual([10, true])
})

import { expect, test } from 'vitest'
import type { BillLine } from '../lines'
import { usePicker, type PickerQuery } from './usePicker'

interface Line extends BillLine {
  amount: number | string
}

test('whoever types faster than the pages arrive waits for the next goods', async () => {
  const goods = Array.from({ length: 12 }, (_, index) => ({ goodsDTO: { id: `g${index}` } }) as Line)
  const queries: PickerQuery[] = []
  let release = () => {}
  const picker = usePicker<Line>([], {
    amount: 'amount',
    mayDelete: () => true,
    findClasses: () => Promise.resolve([]),
    findRows: async (query) => {
      const number = queries.push(query)
      // The page that the list has asked for in good time is slow.
      if (number === 2) await new Promise<void>((resolve) => (release = resolve))
      return goods.slice(query.start, query.start + query.size)
    },
    changeUnit: () => {},
  })
  await picker.open()
  void picker.loadMore()
  await picker.activate(picker.rows.value[9])
  await picker.move(1)
  release()

  expect(picker.active.value?.goodsDTO?.id).toBe('g10')
  expect(queries.map(({ start, loading }) => [start, loading])).toEqual([
    [0, true],
    [10, false],
    [10, true],
  ])
  await picker.move(1)
  await picker.move(1)
  expect(picker.active.value?.goodsDTO?.id).toBe('g11')
  expect(queries).toHaveLength(3)
})

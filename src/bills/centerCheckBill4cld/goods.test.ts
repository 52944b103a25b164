import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { Line } from './family'
import { useGoods } from './goods'

const inBooks = {
  ...{ busUnit1: '千克', busBillAmount1: '11.00', busFactAmount1: '0.00' },
  ...{ busUnit2: '千克', busBillAmount2: '11.00', busFactAmount2: '0.00' },
}

const callApi = vi.fn((_name: string, _options: { loading?: boolean }) => Promise.resolve([inBooks]))

vi.mock('@/server', async (original) => ({
  ...(await original<object>()),
  callApi: (...call: Parameters<typeof callApi>) => callApi(...call),
}))

test('prefills a count with the book amounts, in each unit of the goods', async () => {
  const row: Line = { uuid: '1', goodsDTO: { id: 'rice' } }
  await useGoods({ header: {}, lines: [] as Line[] } as never, false).countRow(row, 'busFactAmount1')
  expect(row).toMatchObject({ busFactAmount1: 11, busFactAmount2: '0.00' })
})

test('keeps the ticks of goods on the bill, since nothing is deleted here', async () => {
  const row: Line = { uuid: '1', goodsDTO: { id: 'rice' }, checked: true }
  const goods = useGoods({ header: {}, lines: [row] } as never, false)
  await goods.tick(row)
  expect([row.checked, goods.isChanged()]).toEqual([true, false])
})

test('covers the keypad only while the user waits for the next goods, not when their page loads ahead', async () => {
  const { list, pad } = useGoods({ header: {}, lines: [] as Line[] } as never, false)
  await list.open()
  void list.loadMore()
  await pad.rules.atEnd?.()
  expect(callApi.mock.calls.flatMap(([, { loading }]) => loading ?? [])).toEqual([true, false, true])
})

test('asks for the next goods before the user moves on to them: a request would cover the keypad', async () => {
  const { list, pad } = useGoods({ header: {}, lines: [] as Line[] } as never, false)
  const rows = ['rice', 'flour', 'salt', 'oil', 'tea'].map((id): Line => ({ uuid: id, goodsDTO: { id } }))
  list.showOnly(rows)
  callApi.mockClear()
  for (const row of rows) {
    await pad.open(row)
    await flushPromises()
  }
  const isCovering = callApi.mock.calls.map(([, { loading = true }]) => loading)
  expect(isCovering).toEqual([false, false, false, true, false])
  expect(rows.map(({ busUnit1 }) => busUnit1)).toEqual(rows.map(() => '千克'))
})

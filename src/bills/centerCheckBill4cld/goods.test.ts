import { expect, test, vi } from 'vitest'
import type { StockCountLine } from './family'
import { useGoods } from './goods'

const inBooks = { busBillAmount1: '11.00', busFactAmount1: '0.00' }

vi.mock('@/server', async (original) => ({
  ...(await original<object>()),
  $qyApi: () => () => Promise.resolve([inBooks]),
}))

test('begins a count with what the books say, also where the server sends texts', async () => {
  const row: StockCountLine = { uuid: '1', goodsDTO: { id: 'rice' } }
  await useGoods({ header: {}, lines: [] as StockCountLine[] } as never, false).countRow(
    row,
    'busFactAmount1',
  )
  expect(row.busFactAmount1).toBe(11)
})

import { expect, it, vi } from 'vitest'
import { cloudSource } from './sources'

const times = [1704067200000, '1704067200000', '2024-01-01 08:00:00', null]

vi.mock('@/server', async (original) => ({
  ...(await original<object>()),
  callApi: () => Promise.resolve(times.map((makeTime) => ({ makeTime }))),
}))

it('formats timestamps alike, whether they arrive as numbers or text', async () => {
  const { signal } = new AbortController()
  const rows = await cloudSource('').rows({}, { filter: {}, signal })
  const text = '2024-01-01 08:00:00'
  expect(rows?.map(({ makeTime }) => makeTime)).toEqual([text, text, text, ''])
})

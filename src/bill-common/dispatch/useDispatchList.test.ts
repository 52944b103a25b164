import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useDispatchList } from './useDispatchList'

it('moves the end of the period on after midnight, and keeps a begin that was chosen', async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 5, 23, 50), toFake: ['Date'] })
  const find = vi.fn((_body: object) => Promise.resolve([]))
  let list!: ReturnType<typeof useDispatchList>
  mount({
    setup() {
      list = useDispatchList({ details: '', start: () => ({}), preset: () => Promise.resolve(), find })
      return () => null
    },
  })
  await flushPromises()
  Object.assign(list.filter, { businessDateStart: '2026-01-02 00:00' })
  vi.setSystemTime(new Date(2026, 0, 6, 0, 10))
  await list.reload()
  expect(find.mock.calls.map(([body]) => body)).toMatchObject([
    { businessDateStart: '2025-12-05 00:00', businessDateEnd: '2026-01-05 23:59' },
    { businessDateStart: '2026-01-02 00:00', businessDateEnd: '2026-01-06 23:59' },
  ])
  vi.useRealTimers()
})

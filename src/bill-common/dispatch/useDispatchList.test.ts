import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { Stopped } from '@/ui/messages'
import { useDispatchList } from './useDispatchList'

vi.mock('vant', async (original) => ({
  ...(await original<object>()),
  showDialog: () => Promise.resolve(),
}))

interface Row {
  id: string
  amount: number
  checked?: boolean
}

async function openList(find: (body: object) => Promise<Row[]>) {
  let list!: ReturnType<typeof useDispatchList<Row>>
  mount({
    setup() {
      list = useDispatchList({ details: '', start: () => ({}), preset: () => Promise.resolve(), find })
      return () => null
    },
  })
  await flushPromises()
  return list
}

it('moves the end of the period on after midnight, and keeps a begin that was chosen', async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 5, 23, 50), toFake: ['Date'] })
  const find = vi.fn((_body: object) => Promise.resolve([]))
  const list = await openList(find)
  Object.assign(list.filter, { businessDateStart: '2026-01-02 00:00' })
  vi.setSystemTime(new Date(2026, 0, 6, 0, 10))
  await list.reload()
  expect(find.mock.calls.map(([body]) => body)).toMatchObject([
    { businessDateStart: '2025-12-05 00:00', businessDateEnd: '2026-01-05 23:59' },
    { businessDateStart: '2026-01-02 00:00', businessDateEnd: '2026-01-06 23:59' },
  ])
  vi.useRealTimers()
})

it('shows the rows of a new filter before they are dispatched, if its list has not come', async () => {
  const find = vi.fn((_body: object) => Promise.resolve([{ id: 'rice', amount: 5 }]))
  const list = await openList(find)
  list.tickAll()
  list.filter.sendProp = { id: '2' }
  find.mockRejectedValueOnce({ code: 5000 })
  await list.reload()
  await expect(list.lookAgain(['amount'])).rejects.toBeInstanceOf(Stopped)
  await list.lookAgain(['amount'])
  expect(find.mock.calls.slice(-2).map(([body]) => body)).toMatchObject([
    { sendProp: '2' },
    { sendProp: '2' },
  ])

  // A refresh that fails leaves the rows of the same filter.
  find.mockRejectedValueOnce({ code: 5000 })
  await list.reload()
  await list.lookAgain(['amount'])
})

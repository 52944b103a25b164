import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { Stopped } from '@/ui/messages'
import type { DispatchLine } from './dispatchLine'
import { useDispatchLines } from './useDispatchLines'

vi.mock('vant', async (original) => ({
  ...(await original<object>()),
  showDialog: () => Promise.resolve(),
}))
vi.mock('@/core/router', async (original) => ({ ...(await original<object>()), useLeaveGuard: vi.fn() }))

async function openLines(find: (narrowing: object) => Promise<DispatchLine[]>) {
  let page!: ReturnType<typeof useDispatchLines<DispatchLine>>
  mount({
    setup() {
      const second = { field: 'assistUnitAmount' as const, rulesOf: () => undefined }
      page = useDispatchLines({ list: '', second, figures: [], filterRows: [], find, nameOf: () => 'Rice' })
      return () => null
    },
  })
  await flushPromises()
  return page
}

it("holds up a save until the lines were read, and keeps others' changes", async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const stored = { id: '1', uuid: '', waitAmount: 5, priceWithTax: 1 }
  const find = vi.fn(async () => [{ ...stored }] as DispatchLine[])
  const page = await openLines(find)
  const [line] = page.lines as [DispatchLine]
  page.keep(Object.assign(line, { waitAmount: 7 }))
  stored.priceWithTax = 3
  vi.setSystemTime(Date.now() + 60_000)

  const lost = { code: 5000 }
  find.mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
  await expect(page.catchUp()).rejects.toBe(lost)
  await expect(page.catchUp()).rejects.toBe(lost)
  await page.catchUp()
  expect(page.unsaved()).toMatchObject([{ waitAmount: 7, priceWithTax: 3 }])
  vi.useRealTimers()
})

it('shows the lines of a new search before any are dispatched, if they have not come', async () => {
  const find = vi.fn(async (_narrowing: object) => [{ id: '1', uuid: '', waitAmount: 5 }] as DispatchLine[])
  const page = await openLines(find)
  page.keyword = 'west'
  find.mockRejectedValueOnce({ code: 5000 })
  await page.load()
  await expect(page.lookAgain([])).rejects.toBeInstanceOf(Stopped)
  await page.lookAgain(page.lines)
  expect(find.mock.lastCall?.[0]).toMatchObject({ keyword: 'west' })

  // A refresh that fails leaves the lines of the same search.
  find.mockRejectedValueOnce({ code: 5000 })
  await page.load()
  await page.lookAgain(page.lines)
})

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
  const stored = { id: '1', uuid: '', waitAmount: 5, priceWithTax: 1 }
  const find = vi.fn(async () => [{ ...stored }] as DispatchLine[])
  const page = await openLines(find)
  const [line] = page.lines as [DispatchLine]
  page.keep(Object.assign(line, { waitAmount: 7 }))
  stored.priceWithTax = 3

  const lost = { code: 5000 }
  find.mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
  await expect(page.catchUp()).rejects.toBe(lost)
  await expect(page.catchUp()).rejects.toBe(lost)
  await page.catchUp()
  expect(page.unsaved()).toMatchObject([{ waitAmount: 7, priceWithTax: 3 }])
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

it("dispatches nothing over a colleague's amount, and takes the user's own for no colleague's", async () => {
  const stored = { id: '1', uuid: '', waitAmount: 5 }
  const page = await openLines(async () => [{ ...stored }] as DispatchLine[])
  const type = (waitAmount: number) => page.keep(Object.assign(page.lines[0] as DispatchLine, { waitAmount }))
  type(7)
  const lost = { code: 5000 }
  const save = async () => {
    stored.waitAmount = 7
    throw lost
  }
  await expect(page.store(page.lines, save)).rejects.toBe(lost)
  type(5)
  await page.catchUp()
  expect(page.unsaved()).toMatchObject([{ waitAmount: 5 }])

  stored.waitAmount = 6
  // A search reads the colleague's amount, too, but doesn't show it.
  await page.load()
  await expect(page.lookAgain(page.lines)).rejects.toBeInstanceOf(Stopped)
  await page.lookAgain(page.lines)
})

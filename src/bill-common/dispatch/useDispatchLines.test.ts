import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { DispatchLine } from './dispatchLine'
import { useDispatchLines } from './useDispatchLines'

vi.mock('@/core/router', async (original) => ({ ...(await original<object>()), useLeaveGuard: vi.fn() }))

it("holds up a save until the lines were read, and keeps others' changes", async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const stored = { id: '1', uuid: '', waitAmount: 5, priceWithTax: 1 }
  const find = vi.fn(async () => [{ ...stored }] as DispatchLine[])
  let page!: ReturnType<typeof useDispatchLines<DispatchLine>>
  mount({
    setup() {
      const second = { field: 'assistUnitAmount' as const, rulesOf: () => undefined }
      page = useDispatchLines({ list: '', second, figures: [], filterRows: [], find, nameOf: () => 'Rice' })
      return () => null
    },
  })
  await flushPromises()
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

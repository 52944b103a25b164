import { effectScope } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { onStale } from './onStale'

const MINUTE = 60_000
const scope = effectScope()

afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

it('renews on a new day and after a long time in the background, and retries until it succeeds', async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 5, 23, 57) })
  const renew = vi.fn(() => Promise.resolve())
  scope.run(() => onStale(renew))
  await vi.advanceTimersByTimeAsync(2 * MINUTE)
  expect(renew).not.toHaveBeenCalled()
  renew.mockRejectedValueOnce({})
  await vi.advanceTimersByTimeAsync(5 * MINUTE)
  expect(renew).toHaveBeenCalledTimes(2)

  const isHidden = vi.spyOn(document, 'hidden', 'get')
  const absence = async (minutes: number) => {
    isHidden.mockReturnValue(true)
    await vi.advanceTimersByTimeAsync(minutes * MINUTE)
    isHidden.mockReturnValue(false)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  await absence(5)
  expect(renew).toHaveBeenCalledTimes(2)
  await absence(30)
  expect(renew).toHaveBeenCalledTimes(3)
})

import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { debounce, syncCall, throttle } from './timing'

beforeEach(() => vi.useFakeTimers({ now: new Date(2024, 0, 1) }))
afterEach(() => vi.useRealTimers())

it.each([
  { leading: true, passed: [0, 800] },
  { leading: false, passed: [700, 1300] },
])('lets one call of a burst pass, leading: $leading', async ({ leading, passed }) => {
  const start = Date.now()
  const pause = debounce()
  const times: number[] = []
  for (const wait of [0, 100, 100, 600]) {
    await vi.advanceTimersByTimeAsync(wait)
    void pause(500, leading).then(() => times.push(Date.now() - start))
  }
  await vi.advanceTimersByTimeAsync(1000)
  expect(times).toEqual(passed)
})

it('lets a throttled call pass after the interval, and after the clock was set back', async () => {
  const pass = throttle()
  const call = vi.fn()
  void pass(10).then(call)
  await vi.advanceTimersByTimeAsync(5)
  void pass(10).then(call)
  await vi.advanceTimersByTimeAsync(0)
  expect(call).toHaveBeenCalledTimes(1)
  vi.setSystemTime(new Date(2023, 0, 1))
  await pass(10)
})

it('refuses a run while another is pending, and allows one again after a failure', async () => {
  const run = syncCall(() => Promise.reject(new Error('no')))
  const first = run()
  expect(run()).toBe(false)
  await expect(first).rejects.toThrow('no')
  await expect(run()).rejects.toThrow('no')
})

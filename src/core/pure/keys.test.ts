import { afterEach, expect, it, vi } from 'vitest'
import { createUUID } from './keys'

afterEach(() => vi.useRealTimers())

it('never repeats a line key, even within a millisecond or after a restart', async () => {
  vi.useFakeTimers({ now: 0 })
  const keys = new Set<string>()
  for (let start = 0; start < 2; start++) {
    vi.resetModules()
    const { newLineKey } = await import('./keys')
    for (let line = 0; line < 500; line++) keys.add(newLineKey())
  }
  expect(keys.size).toBe(1000)
})

it('makes a temporary id of the time and a random number', () => {
  vi.useFakeTimers({ now: new Date(2024, 0, 1, 10, 5, 3, 7) })
  vi.spyOn(Math, 'random').mockReturnValue(42.5 / 10_001)
  expect(createUUID()).toBe('qyCreateParams53742')
})

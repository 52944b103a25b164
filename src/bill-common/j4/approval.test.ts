import { reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { callApi } from '@/server'
import { followApproval } from './approval'

vi.mock('@/server', () => ({ callApi: vi.fn() }))

it('offers no buttons until the server has said whether a bill needs an approval', async () => {
  vi.useFakeTimers()
  const bill = reactive({ header: {}, readings: 0, needsApproval: undefined as boolean | undefined })
  followApproval(bill as never, { billType: 28, isOn: () => true })
  const ask = vi.mocked(callApi)

  ask.mockRejectedValueOnce({ errorCode: '1' })
  bill.readings++
  await vi.advanceTimersByTimeAsync(0)
  expect(bill.needsApproval).toBe(false)

  ask.mockRejectedValueOnce({ code: 5000 }).mockResolvedValueOnce({})
  bill.readings++
  await vi.advanceTimersByTimeAsync(0)
  expect(bill.needsApproval).toBeUndefined()
  await vi.advanceTimersByTimeAsync(5000)
  expect(bill.needsApproval).toBe(true)
})

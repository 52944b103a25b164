import { reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { callApi } from '@/server'
import { followApproval } from './approval'

vi.mock('@/server', () => ({ callApi: vi.fn() }))

it('counts only a refusal as the answer that a bill needs no approval, and asks again after a lost one', async () => {
  vi.useFakeTimers()
  const bill = reactive({ header: {}, readings: 0, needsApproval: undefined as boolean | undefined })
  followApproval(bill as never, { billType: 28, isOn: () => true })
  const ask = vi.mocked(callApi)
  const readAnew = () => {
    bill.readings++
    return vi.advanceTimersByTimeAsync(0)
  }
  const lost = { code: 5000 }
  const refused = { errorCode: '1' }

  ask.mockRejectedValueOnce(lost).mockRejectedValueOnce(refused)
  await readAnew()
  expect(bill.needsApproval).toBe(true)
  await vi.advanceTimersByTimeAsync(5000)
  expect(bill.needsApproval).toBe(false)

  ask.mockResolvedValueOnce({}).mockRejectedValueOnce(refused)
  await readAnew()
  await readAnew()
  expect(bill.needsApproval).toBe(true)
})

import { reactive } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { callApi } from '@/server'
import { followApproval } from './approval'

vi.mock('@/server', () => ({ callApi: vi.fn() }))

beforeEach(() => void vi.useFakeTimers())

const ask = vi.mocked(callApi)
const lost = { code: 5000 }
const refused = { errorCode: '1' }

function openBill() {
  const bill = reactive({ header: {}, readings: 0, needsApproval: undefined as unknown })
  followApproval(bill as never, { billType: 28, isOn: () => true })
  const readAnew = () => {
    bill.readings++
    return vi.advanceTimersByTimeAsync(0)
  }
  return { bill, readAnew }
}

it('counts only a refusal as the answer that a bill needs no approval, and asks again after a lost one', async () => {
  const { bill, readAnew } = openBill()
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

it('knows after three lost answers in a row that the server may never say it, but goes on asking', async () => {
  const { bill, readAnew } = openBill()
  for (let loss = 0; loss < 4; loss++) ask.mockRejectedValueOnce(lost)
  ask.mockResolvedValueOnce({})
  await readAnew()
  const needs = [bill.needsApproval]
  for (let turn = 0; turn < 4; turn++) {
    await vi.advanceTimersByTimeAsync(3000)
    needs.push(bill.needsApproval)
  }
  expect(needs).toEqual([true, true, 'unknown', 'unknown', true])
})

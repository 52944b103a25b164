import { reactive } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { callApi } from '@/server'
import { followApproval } from './approval'

vi.mock('@/server', () => ({ callApi: vi.fn() }))

beforeEach(() => void vi.useFakeTimers())

const ask = vi.mocked(callApi)
const lost = { code: 5000 }
const refused = { errorCode: '1' }

function openBill(header = {}) {
  const bill = reactive({ header, readings: 0, needsApproval: undefined as boolean | undefined })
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

it.each([
  ['leaves the audit of a new bill to the server', '0', [true, true, false, false, true]],
  ['leaves a submitted bill to its approvers', '1', [true, true, true, true, true]],
])(
  '%s while the question keeps failing, until it is answered after all',
  async (_what, progress, expected) => {
    const { bill, readAnew } = openBill({ progress })
    for (let loss = 0; loss < 4; loss++) ask.mockRejectedValueOnce(lost)
    ask.mockResolvedValueOnce({})
    await readAnew()
    const needs = [bill.needsApproval]
    for (let turn = 0; turn < 4; turn++) {
      await vi.advanceTimersByTimeAsync(3000)
      needs.push(bill.needsApproval)
    }
    expect(needs).toEqual(expected)
  },
)

it('has no audit pass the approval of a bill that was submitted while the question kept failing', async () => {
  const { bill, readAnew } = openBill({ progress: '0' })
  ask.mockRejectedValue(lost)
  await readAnew()
  await vi.advanceTimersByTimeAsync(6000)
  expect(bill.needsApproval).toBe(false)
  ask.mockReturnValue(new Promise(() => {}))
  Object.assign(bill.header, { progress: '1' })
  await readAnew()
  expect(bill.needsApproval).toBe(true)
})

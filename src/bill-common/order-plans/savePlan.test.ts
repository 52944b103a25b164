import { expect, it, vi } from 'vitest'
import { showConfirm, Stopped } from '@/ui/messages'
import type { J4Family } from '../j4/j4Family'
import type { J4Header } from '../j4/j4Header'
import type { BillLine } from '../lines'
import type { BillEditor } from '../useBillEditor'
import { findPlans } from './orderPlans'
import { savePlan } from './savePlan'

vi.mock('@/ui/messages', async (original) => ({ ...(await original<object>()), showConfirm: vi.fn() }))
vi.mock('./orderPlans', () => ({ findPlans: vi.fn() }))
vi.mock('@/ui/popups/askText', () => ({ askPlanName: async () => ({ planName: '周末' }) }))

it.each([
  ['asks nothing if there was one of the same name before', [{ id: 'older', name: '周末' }], 0],
  ['asks whose it is if a colleague has saved one of the same name', [], 1],
])('sends a plan again that never arrived, and %s', async (_what, before, asked) => {
  const lost = { code: 5000 }
  const create = vi.fn().mockRejectedValueOnce(lost).mockResolvedValue({ message: '保存成功' })
  const done = async () => {}
  const bill = {
    ...{ id: `${asked}`, header: {}, family: { list: 'orders', can: () => false } },
    ...{ isEditable: () => false, isChanged: () => false, lookAgain: done, followRefusal: done, read: done },
  } as object as BillEditor<J4Header, BillLine>
  const family = { requests: { operation: () => create } } as object as J4Family<J4Header, BillLine>
  vi.mocked(findPlans)
    .mockResolvedValueOnce(before)
    .mockResolvedValue([{ id: 'older', name: '周末' }])
  vi.mocked(showConfirm).mockRejectedValueOnce(new Stopped())

  const run = { answer: undefined }
  await expect(savePlan(family, 1)(bill, run)).rejects.toBe(lost)
  await savePlan(family, 1)(bill, run)
  expect(showConfirm).toHaveBeenCalledTimes(asked)
  expect(create).toHaveBeenCalledTimes(2)
  expect(run.answer).toEqual({ message: '保存成功' })
})

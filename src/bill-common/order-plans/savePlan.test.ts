import { expect, it, vi } from 'vitest'
import type { J4Family } from '../j4/j4Family'
import type { J4Header } from '../j4/j4Header'
import type { BillLine } from '../lines'
import type { BillEditor } from '../useBillEditor'
import { findPlans } from './orderPlans'
import { savePlan } from './savePlan'

vi.mock('./orderPlans', () => ({ findPlans: vi.fn() }))
vi.mock('@/ui/popups/askText', () => ({ askPlanName: async () => ({ planName: '周末' }) }))

it('sends a plan again that never arrived, although there is an older one of the same name', async () => {
  const lost = { code: 5000 }
  const create = vi.fn().mockRejectedValueOnce(lost).mockResolvedValue({ message: '保存成功' })
  const done = async () => {}
  const bill = {
    ...{ id: 'A', header: {}, family: { list: 'orders', can: () => false } },
    ...{ isEditable: () => false, isChanged: () => false, lookAgain: done, followRefusal: done, read: done },
  } as object as BillEditor<J4Header, BillLine>
  const family = { requests: { operation: () => create } } as object as J4Family<J4Header, BillLine>
  vi.mocked(findPlans).mockResolvedValue([{ id: 'older', name: '周末' }])

  const run = { answer: undefined }
  await expect(savePlan(family, 1)(bill, run)).rejects.toBe(lost)
  await savePlan(family, 1)(bill, run)
  expect(create).toHaveBeenCalledTimes(2)
  expect(run.answer).toEqual({ message: '保存成功' })
})

import { expect, it, vi } from 'vitest'
import { isOffered, runSteps } from '@/bill-common/actions'
import { useBillEditor } from '@/bill-common/useBillEditor'
import { store } from '@/core/state/store'
import { Stopped } from '@/ui/messages'
import { actions } from './actions'
import { departmentReceive } from './family'

vi.mock('vant', async (original) => ({
  ...(await original<object>()),
  showDialog: () => Promise.resolve(),
}))

it('submits a bill whose header is incomplete', async () => {
  const departmentReceiveBill = { save: {}, editAmount: {}, editMainBill: {}, submitStoreBill: {} }
  store.auth.billAuth = { departmentReceiveBill }
  store.auth.billSysAuth = { departmentReceiveBill: { sysEnableApproval: {} } }
  const bill = Object.assign(useBillEditor(departmentReceive), { needsApproval: true })
  bill.start({ id: '1', billState: 0, progress: '0' }, [{ uuid: '1' }])
  const send = vi.spyOn(bill, 'send').mockRejectedValue(new Stopped())
  vi.spyOn(bill, 'lookAgain').mockResolvedValue()
  const [submit] = actions().filter((row) => isOffered(bill, row) && row.text === '提交审批')
  await expect(runSteps(bill, submit?.steps ?? [])).rejects.toBeInstanceOf(Stopped)
  expect(send).toHaveBeenCalledOnce()
})

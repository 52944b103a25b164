import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyToast, Stopped } from '@/ui/messages'
import { runSteps } from '../actions'
import { j4Actions } from './j4Actions'
import { defineJ4Family, type J4Definition } from './j4Family'
import type { J4Header } from './j4Header'
import type { BillLine } from '../lines'
import { useBillEditor } from '../useBillEditor'

vi.mock('vant', async (original) => ({
  ...(await original<object>()),
  showDialog: () => Promise.resolve(),
}))

beforeEach(() => store.$reset())

const approval = { billType: 1, isOn: () => true }

const familyWith = (more: Partial<J4Definition<J4Header, BillLine>>) =>
  defineJ4Family<J4Header, BillLine, 'carBill'>({
    ...{ list: 'carBill', details: 'carBillDetails', title: '加工单', resource: 'cars' },
    ...{ user: 'query', isEditable: () => true, ...more },
    rights: 'carBill',
  })

it.each<[string, Partial<J4Definition<J4Header, BillLine>>, J4Header, string, 'unknown'?]>([
  ['knows no approval', {}, { progress: '-2' }, '删除 审核 保存 下发称重'],
  ['knows no approval and is weighed', {}, { progress: '-2', weightState: 1 }, '取消称重'],
  ['is outside the approval', { approval }, { progress: null }, '删除 审核 保存 下发称重'],
  ['tells no stage of it', { approval }, {}, '删除 审核 保存 下发称重 提交审批 取消提交'],
  ['is not submitted', { approval }, { progress: '0' }, '删除 保存 下发称重 提交审批'],
  ['may need one', { approval }, { progress: '0' }, '删除 审核 保存 下发称重 提交审批', 'unknown'],
  ['is submitted', { approval }, { progress: '1' }, '取消提交', 'unknown'],
  ['is audited, and checked again', {}, { billState: 1, billReState: 1 }, '反审 取消复审'],
  [
    'was audited without it',
    { approval },
    { billState: 1, billReState: 0, progress: '0' },
    '反审 复审 提交审批',
  ],
  ['is approved', { approval }, { progress: '-2' }, '删除 审核'],
])('offers what fits a bill that %s', (_what, more, header, texts, needsApproval) => {
  const family = familyWith(more)
  const rows = Object.values(j4Actions(family))
  const bill = Object.assign(useBillEditor(family), { needsApproval: needsApproval ?? true })
  const shown = rows.filter((row) => row.shown({ id: '1', billState: 0, ...header }, bill))
  expect(shown.map(({ text }) => text).join(' ')).toBe(texts)
})

it.each(['unaudit', 'unweigh', 'withdraw', 'refuse'] as const)(
  'refuses to %s a bill without lines',
  async (name) => {
    const fail = vi.spyOn($qyToast, 'fail').mockResolvedValue()
    const family = familyWith({ approval })
    const bill = useBillEditor(family)
    bill.start({})
    await expect(runSteps(bill, j4Actions(family)[name].steps)).rejects.toBeInstanceOf(Stopped)
    expect(fail).toHaveBeenCalledWith('单据明细不能为空')
  },
)

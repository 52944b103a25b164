import { beforeEach, expect, it, vi } from 'vitest'
import type { MarkedLine } from '@/core/pure/lineMarks'
import { showConfirm } from '@/ui/messages/dialog'
import {
  addEditItem,
  checkAmountRange,
  delEditItem,
  detailFilter,
  orderFrontFunc,
  orderListIsSelectAll,
  orderSuccess,
} from './orderActions'
import { Stopped } from '@/ui/messages/stop'
import { $qyToast } from '@/ui/messages/toast'

vi.mock('@/ui/messages/dialog', () => ({ showConfirm: vi.fn(() => Promise.resolve()) }))

beforeEach(() => {
  vi.mocked(showConfirm).mockClear()
  vi.spyOn($qyToast, 'fail').mockResolvedValue()
  vi.spyOn($qyToast, 'success').mockResolvedValue()
})

it('asks before an action on the selected bills', async () => {
  const bills = [{ id: 1 }, { id: 2 }]
  expect(await orderFrontFunc('checkMulity', bills)).toEqual({ data: bills })
  expect(await orderFrontFunc('actionMulity', bills, '锁定')).toEqual({ data: bills })
  expect(vi.mocked(showConfirm).mock.calls).toEqual([
    [{ message: '确定要审核所选单据？' }],
    [{ message: '确定要锁定所选单据？' }],
  ])
  expect(await orderFrontFunc('sortingMulity', bills)).toBe(bills)
  expect(showConfirm).toHaveBeenCalledTimes(2)
})

it('ends an action without a selection', async () => {
  await expect(orderFrontFunc('checkMulity', [])).rejects.toBeInstanceOf(Stopped)
  await expect(orderFrontFunc('sortingMulity')).rejects.toBeInstanceOf(Stopped)
  expect(showConfirm).not.toHaveBeenCalled()
  expect(vi.mocked($qyToast.fail).mock.calls).toEqual([['请选择要审核的单据'], ['请选择要分拣的单据']])
})

it('shows the success of an action, and returns the answer', async () => {
  const answer = { successCnt: 0, failure_num: 3 }
  expect(await orderSuccess('deleteMulityType2')(answer)).toBe(answer)
  expect($qyToast.fail).toHaveBeenCalledWith('删除成功0条,删除失败3条！')
  await orderSuccess('actionMulity', '锁定')({})
  expect($qyToast.success).toHaveBeenCalledWith('锁定成功')

  await expect(orderSuccess('deleteMulity')({ failMsg: '单据已审核' })).rejects.toBeInstanceOf(Stopped)
  expect($qyToast.fail).toHaveBeenLastCalledWith('单据已审核')
})

it('keeps a removed line only when the server knows it, and never shows it', () => {
  const saved: MarkedLine = { id: 7, goodsDTO: { code: 'AB1', name: '番茄' } }
  const lines: MarkedLine[] = [saved]
  const added: MarkedLine = { goodsDTO: { name: '土豆' } }
  addEditItem(lines, added)
  expect(detailFilter(lines, 'ab')).toEqual([saved])
  expect(detailFilter(lines, '土')).toEqual([added])
  delEditItem(lines, added, 1)
  delEditItem(lines, saved, 0)
  expect(lines).toEqual([{ ...saved, changeType: 'del' }])
  expect(detailFilter(lines)).toEqual([])
})

it('caps amounts and reads a selection', () => {
  expect([100000000, 99999999, '5'].map((amount) => checkAmountRange(amount))).toEqual([
    99999999,
    99999999,
    '5',
  ])
  expect(orderListIsSelectAll(() => [])).toBe(false)
  expect(orderListIsSelectAll(() => [{ checked: true }, {}])).toBe(false)
})

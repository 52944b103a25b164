import { beforeEach, expect, it } from 'vitest'
import { useBillEditor } from '@/bill-common/useBillEditor'
import { store } from '@/core/state/store'
import { actions } from './actions'
import { stockPriceParity } from './family'

beforeEach(() => store.SETSTATE({ systemParams: { sysEnableStockPriceParityApproval: 1 } }))

it.each([
  ['not submitted yet', '0', '删除 保存 审核 刷新报价信息 提交审批'],
  ['in approval', '1', '审核 取消提交 审批通过 审批拒绝'],
  ['at an unknown stage', undefined, '删除 保存 审核 刷新报价信息 提交审批 取消提交'],
])('offers the buttons of a comparison that needs approval and is %s', (_where, progress, texts) => {
  const header = { id: '1', planState: 0, viewState: '1', progress }
  const bill = Object.assign(useBillEditor(stockPriceParity), { needsApproval: true })
  const shown = actions().filter((row) => row.shown?.(header, bill))
  expect(shown.map(({ text }) => text).join(' ')).toBe(texts)
})

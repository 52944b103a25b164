/*
 * Describes what is tried on a store's direct delivery bills. Entries carry what they need beyond
 * a name: edits to make, a state for the bill, server settings, or steps of their own.
 */
import { onTicked, quickIssue, refuseApproval, scoring, type } from '../steps.mjs'

export const family = { account: 'store', resource: 'shopdirectinbills' }

/**
 * The place counts from zero, so 1 is the second field of the line.
 */
const edits = [type('冻鸡腿', '7', 1)]

/**
 * Stage `0` is for a bill still to be submitted, `1` for one that can be withdrawn, approved or
 * refused.
 */
const inApproval = (progress) => ({
  settings: { rights: { 'shopDirectInBill.sysEnableApproval': true } },
  change: { businessTypeDTO: { id: 'b3', name: '大宗采购' }, progress, viewState: progress },
})

export const actions = [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '刷新价格', edits },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '结束称重', change: { weightState: 2 }, settings: { systemParams: { sysDZCManyLower: 1 } } },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '同意EDI价格' },
  { name: '拒绝EDI价格', change: { ediPriceFlag: '1' } },
  { name: '提交审批', ...inApproval('0'), edits },
  { name: '取消提交', ...inApproval('1') },
  { name: '审批通过', ...inApproval('1') },
  { name: '审批拒绝', ...inApproval('1'), act: refuseApproval },
  { name: '批量审核', ...onTicked('批量审核', ['青禾蔬菜合作社', '永顺鲜肉批发']) },
  quickIssue,
  { ...scoring, settings: { systemParams: { sysSupplierEvaluate: 2 } } },
]

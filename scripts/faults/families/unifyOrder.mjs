/*
 * Describes what is tried on a store's distribution bills, weighing included; the last three
 * entries are shared ones that work on pages of their own.
 */
import { attachments, onTicked, quickIssue, scoring, type } from '../steps.mjs'

export const family = { account: 'store', resource: 'distributioninbills' }

/**
 * Without a place, `type` fills the line's first field.
 */
const edits = [type('冻鸡腿', '7')]

export const actions = [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '结束称重', change: { weightState: 2 }, settings: { systemParams: { sysDZCManyLower: 1 } } },
  { name: '反审', change: { billState: 1 } },
  { name: '批量审核', ...onTicked('批量审核', ['有差异', '￥899.9']) },
  quickIssue,
  scoring,
  attachments,
]

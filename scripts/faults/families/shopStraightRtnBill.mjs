/*
 * Describes what is tried on a store's return bills; saving and approving first change an amount.
 */
import { onTicked, type } from '../steps.mjs'

export const family = { account: 'store', resource: 'shopStraightRtn' }

const edits = [type('土豆', '4')]

export const actions = [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '反审', change: { billState: 1 } },
  { name: '删除' },
  { name: '批量审核', ...onTicked('批量审核', ['明细数：2', '明细数：1']) },
]

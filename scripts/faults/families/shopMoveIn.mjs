/*
 * Describes what is tried on a store's bills for goods moved in.
 */
import { onTicked } from '../steps.mjs'

export const family = { account: 'store', resource: 'shopMoveInBills' }

export const actions = [
  { name: '保存' },
  { name: '审核' },
  { name: '反审', change: { billState: 1 } },
  { name: '批量审核', ...onTicked('批量审核', ['梧桐路店']) },
]

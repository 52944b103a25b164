/*
 * Gives throwFaults the actions of a shopMoveOut bill. Ending a weighing needs both a weightState
 * of 2 and a system parameter, while cancelling one needs only a weightState of 1.
 */
import { throwFaults } from '../support/faults'
import { onTicked, typeIn } from '../support/steps'

const edits = [typeIn('土豆', '7', 1)]

throwFaults({ list: 'shopMoveOut', account: 'store', resource: 'shopMoveOutBills' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '结束称重', change: { weightState: 2 }, settings: { systemParams: { sysDZCManyLower: 1 } } },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '批量审核', ...onTicked('批量审核', ['梧桐路店']) },
])

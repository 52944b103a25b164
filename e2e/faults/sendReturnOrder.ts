/*
 * Gives throwFaults the actions of a sendReturnOrder bill; saving and auditing share one typed
 * amount.
 */
import { throwFaults } from '../support/faults'
import { onTicked, typeIn } from '../support/steps'

const edits = [typeIn('土豆', '4')]

throwFaults({ list: 'sendReturnOrder', account: 'store', resource: 'directrtnbills' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '反审', change: { billState: 1 } },
  { name: '删除' },
  { name: '批量审核', ...onTicked('批量审核', ['明细数：2', '明细数：1']) },
])

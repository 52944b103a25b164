/*
 * Gives throwFaults the actions of a shopMoveIn bill, none of which needs an edit first.
 */
import { throwFaults } from '../support/faults'
import { onTicked } from '../support/steps'

throwFaults({ list: 'shopMoveIn', account: 'store', resource: 'shopMoveInBills' }, [
  { name: '保存' },
  { name: '审核' },
  { name: '反审', change: { billState: 1 } },
  { name: '批量审核', ...onTicked('批量审核', ['梧桐路店']) },
])

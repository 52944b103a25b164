/*
 * Gives throwFaults the actions of a directOrderBill, where the approval cases and the plain ones
 * share the same edit.
 */
import { throwFaults } from '../support/faults'
import { inApproval, onTicked, refuseApproval, typeIn } from '../support/steps'

const edits = [typeIn('土豆', '7', 1)]
/**
 * Submitting starts from progress '0'; withdrawing, approving and refusing start from '1'.
 */
const inStage = inApproval('directOrderBill')

throwFaults({ list: 'directOrderBill', account: 'store', resource: 'directOrder' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '发送EDI', change: { billState: 1 } },
  { name: '撤销发单', change: { billState: 1, ediInteractionFlag: '1' } },
  { name: '提交审批', ...inStage('0'), edits },
  { name: '取消提交', ...inStage('1') },
  { name: '审批通过', ...inStage('1') },
  { name: '审批拒绝', ...inStage('1'), act: refuseApproval },
  { name: '批量审核', ...onTicked('批量审核', ['ZSDH']) },
])

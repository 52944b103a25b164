import { throwFaults } from '../support/faults'
import { attachments, onTicked, quickIssue, scoring, typeIn } from '../support/steps'

const edits = [typeIn('冻鸡腿', '7')]

throwFaults({ list: 'unifyOrder', account: 'store', resource: 'distributioninbills' }, [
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
])

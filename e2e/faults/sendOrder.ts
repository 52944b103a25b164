/*
 * Gives throwFaults the actions of a delivery to a store, including price answers, approval, quick
 * issue and scoring. The last one extends the shared scoring case with the setting it runs under.
 */
import { throwFaults } from '../support/faults'
import { inApproval, onTicked, quickIssue, refuseApproval, scoring, typeIn } from '../support/steps'

const edits = [typeIn('冻鸡腿', '7', 1)]

/**
 * The approval goes by the name shopDirectInBill, not by the list's name sendOrder.
 */
const approval = inApproval('shopDirectInBill')

throwFaults({ list: 'sendOrder', account: 'store', resource: 'shopdirectinbills' }, [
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
  { name: '提交审批', ...approval('0'), edits },
  { name: '取消提交', ...approval('1') },
  { name: '审批通过', ...approval('1') },
  { name: '审批拒绝', ...approval('1'), act: refuseApproval },
  { name: '批量审核', ...onTicked('批量审核', ['青禾蔬菜合作社', '永顺鲜肉批发']) },
  quickIssue,
  { ...scoring, settings: { systemParams: { sysSupplierEvaluate: 2 } } },
])

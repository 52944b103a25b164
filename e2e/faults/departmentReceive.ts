/*
 * Gives throwFaults the actions of a department's goods receipt. Saving is tried twice under
 * different names, once with the usual edits and once with lines imported from a BOM, which is why
 * the BOM case names 保存 as its button. The add step also finishes a new bill.
 */
import { throwFaults } from '../support/faults'
import {
  choose,
  inApproval,
  onTicked,
  pickGoods,
  popupsClosed,
  refuseApproval,
  typeIn,
} from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await choose(user, '添加仓库', '干货库')
  await pickGoods(user, '大白菜', '4')
}

const edits = [typeIn('上海青', '7'), add]

/**
 * Called with the progress a case starts from: '0' for a bill still to be submitted, '1' for one
 * that can be withdrawn, approved or refused.
 */
const approval = inApproval('departmentReceiveBill')

async function importBoms(user: User) {
  await user.press('选择BOM')
  await choose(user, '添加仓库', '厨房库')
  await pickGoods(user, '猪五花肉', '2')
  await popupsClosed(user)
}

throwFaults({ list: 'departmentReceive', account: 'store', resource: 'departmentReceive' }, [
  { name: '保存', edits },
  { name: 'BOM', press: '保存', edits: [importBoms] },
  { name: '审核', edits },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '结束称重', change: { weightState: 2 }, settings: { systemParams: { sysDZCManyLower: 1 } } },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '复审', change: { billState: 1 } },
  { name: '取消复审', change: { billState: 1, billReState: 1 } },
  { name: '提交审批', ...approval('0'), edits },
  { name: '取消提交', ...approval('1') },
  { name: '审批通过', ...approval('1') },
  { name: '审批拒绝', ...approval('1'), act: refuseApproval },
  { name: '批量审核', ...onTicked('批量审核', ['梧桐路店']) },
  {
    name: '生成单据',
    // The department is chosen first; add then asks for the warehouse and the goods.
    async start(user) {
      await user.press('添加单据')
      await choose(user, '部门', '热菜部')
      await add(user)
    },
  },
])

/*
 * Gives throwFaults the actions of a move between two warehouses of a store. Saving is tried once
 * with edited and added goods, and once with lines that come from dishes. Deleting has removeAll
 * as its edit, unlike the other actions, which use the shared edits or none.
 */
import { throwFaults } from '../support/faults'
import {
  choose,
  inApproval,
  onTicked,
  pickGoods,
  popupsClosed,
  refuseApproval,
  removeAll,
  typeIn,
} from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await pickGoods(user, '大白菜', '4')
}

/**
 * The place 梧桐路堂食 has to be picked before its dishes. The search stays within the paged rows and
 * matches the whole text, so a longer name or the same name elsewhere on the page isn't clicked.
 */
async function importDishes(user: User) {
  await user.press('选择菜品')
  await user.page.locator('.paged-rows').getByText('梧桐路堂食', { exact: true }).click()
  await pickGoods(user, '红烧肉', '2')
  await popupsClosed(user)
}

const edits = [typeIn('土豆', '7'), add]
/**
 * Takes the progress that a case starts from: '0' before submitting, '1' while approval is
 * pending.
 */
const approval = inApproval('insideMoveBill')

throwFaults({ list: 'insideMoveBill', account: 'store', resource: 'insideMoveBill' }, [
  { name: '保存', edits },
  { name: '菜品', press: '保存', edits: [importDishes] },
  { name: '审核', edits },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '结束称重', change: { weightState: 2 }, settings: { systemParams: { sysDZCManyLower: 1 } } },
  { name: '删除', edits: [removeAll] },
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
    async start(user) {
      await user.press('添加单据')
      await choose(user, '出库仓库', '厨房库')
      await choose(user, '入库仓库', '冷冻库')
      await add(user)
    },
  },
])

/*
 * Describes what is tried on a store's orders, from saving and approval to making a new one.
 * Adding goods is shared by two entries: as an edit of an existing bill and as the start of a new
 * one.
 */
import { choose, inApproval, onTicked, pickGoods, refuseApproval, type } from '../steps.mjs'

export const family = { account: 'store', resource: 'shoporders' }

async function add(user) {
  await user.press('添加品项')
  await choose(user, '添加仓库', '厨房库')
  await pickGoods(user, '大白菜', '4')
  // Looks for the button within the page over the bill, as the bill has a 保存 of its own.
  await user.press('保存', user.page.locator('.popup-page'))
}
const edits = [type('土豆', '7')]
const approval = inApproval('shopOrderBill')
const atStage = (progress) => ({
  ...approval(progress),
  settings: { systemParams: { shopOrderApproval: 1 } },
})

export const actions = [
  { name: '保存', edits: [...edits, add] },
  { name: '审核', edits },
  { name: '反审', change: { billState: 1 } },
  { name: '复审', change: { billState: 1 } },
  { name: '取消复审', change: { billState: 1, reCheckState: 1 } },
  { name: '删除' },
  { name: '复制', edits },
  { name: '显示库存', edits },
  { name: '提交审批', ...atStage('0'), edits },
  { name: '取消提交', ...atStage('1') },
  { name: '审批通过', ...atStage('1') },
  { name: '审批拒绝', ...atStage('1'), act: refuseApproval },
  { name: '批量审核', ...onTicked('批量审核', ['未审核']) },
  {
    name: '生成单据',
    async start(user) {
      await user.press('添加单据')
      // Waits for the line count, such as `明细：0`, as the sign that the new bill is there.
      await user.page.getByText(/^明细：\d/).waitFor()
      await add(user)
    },
  },
]

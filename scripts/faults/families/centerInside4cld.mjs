/*
 * Describes what is tried on one kind of cloud bill: the shared cloud actions, and besides them
 * copying, bulk approval and making a new bill.
 */
import { choose, cloudActions, onTicked, pickGoods, type } from '../steps.mjs'

export const family = { account: 'center', isCloud: true, resource: 'centerInside4cld' }

async function add(user) {
  await user.press('添加品项')
  await pickGoods(user, '上海青', '4')
}

export const actions = [
  ...cloudActions([type('土豆', '7'), add]),
  { name: '复制', press: '更多', choose: ['复制单据'], edits: [type('土豆', '7')] },
  { name: '批量审核', ...onTicked('批量审核', ['未提交', '待审核']) },
  {
    name: '生成单据',
    // Starts from a new bill, and chooses both warehouses before any goods.
    async start(user) {
      await user.press('添加单据')
      await choose(user, '出库仓库', '干调库')
      await choose(user, '入库仓库', '蔬菜库')
      await add(user)
    },
  },
]

/*
 * Gives throwFaults the actions of a shopStraightOrderBill under the center account. Withdrawing a
 * sent bill needs the EDI flag '1' besides the audited state; sending needs the state alone.
 */
import { throwFaults } from '../support/faults'
import { choose, onTicked, pickGoods, typeIn } from '../support/steps'
import type { User } from '../support/user'

/**
 * The shipping and the receiving warehouse are both asked for before the goods appear.
 */
async function add(user: User) {
  await user.press('添加品项')
  await choose(user, '添加发货仓库', '蔬菜库')
  await choose(user, '添加收货仓库', '干货库')
  await pickGoods(user, '上海青', '4')
}
const edits = [typeIn('土豆', '7', 1), add]

throwFaults({ list: 'shopStraightOrderBill', account: 'center', resource: 'shopstraigHtOrderbills' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '发送EDI', change: { billState: 1 } },
  { name: '撤销发单', change: { billState: 1, ediInteractionFlag: '1' } },
  { name: '批量审核', ...onTicked('批量审核', ['河滨广场店']) },
  {
    name: '生成单据',
    async start(user) {
      await user.press('添加单据')
      await choose(user, '门店', '梧桐路店')
      await choose(user, '供货商', '青禾蔬菜合作社')
      await add(user)
    },
  },
])

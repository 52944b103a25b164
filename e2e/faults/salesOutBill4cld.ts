/*
 * Gives throwFaults the actions of a salesOutBill4cld bill on the cld server, most of them from
 * the shared cloud actions.
 */
import { throwFaults } from '../support/faults'
import { choose, cloudActions, onTicked, pickGoods, popupsClosed, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await user.press('编辑品项')
  await pickGoods(user, '上海青', '4')
  await popupsClosed(user)
}

throwFaults({ list: 'salesOutBill4cld', account: 'center', server: 'cld', resource: 'salesout' }, [
  ...cloudActions([typeIn('土豆', '7'), add]),
  { name: '批量审核', ...onTicked('批量审核', ['老街火锅店']) },
  {
    name: '生成单据',
    // Goes its own way instead of using add, since the first goods of a new bill need a shipping
    // warehouse.
    async start(user) {
      await user.press('添加单据')
      await choose(user, '客户(付款方集团)', '老街火锅店')
      await user.press('添加品项')
      await choose(user, '添加发货仓库', '蔬菜库')
      await pickGoods(user, '上海青', '5')
    },
  },
])

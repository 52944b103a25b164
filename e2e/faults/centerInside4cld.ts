/*
 * Gives throwFaults the actions to try on a centerInside4cld bill under the center account. The
 * add step serves twice: as an edit of a stored bill and as the end of building a new one.
 */
import { throwFaults } from '../support/faults'
import { choose, cloudActions, onTicked, pickGoods, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await pickGoods(user, '上海青', '4')
}

throwFaults({ list: 'centerInside4cld', account: 'center', server: 'cld', resource: 'centerInside4cld' }, [
  ...cloudActions([typeIn('土豆', '7'), add]),
  { name: '复制', press: '更多', choose: ['复制单据'], edits: [typeIn('土豆', '7')] },
  { name: '批量审核', ...onTicked('批量审核', ['未提交', '待审核']) },
  {
    name: '生成单据',
    // Both warehouses are chosen before add opens the goods.
    async start(user) {
      await user.press('添加单据')
      await choose(user, '出库仓库', '干调库')
      await choose(user, '入库仓库', '蔬菜库')
      await add(user)
    },
  },
])

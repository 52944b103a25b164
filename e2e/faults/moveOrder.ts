/*
 * Gives throwFaults the actions of a move application between stores. Agreeing and refusing need
 * the bill as the shipping store sees it, so both replace its state and its two stores with the
 * same values.
 */
import { throwFaults } from '../support/faults'
import { choose, onTicked, pickGoods, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await pickGoods(user, '上海青', '4')
}
const edits = [typeIn('土豆', '7'), add]

/** An application as the store that ships the goods sees it. */
const asked = {
  billState: 1,
  inShopDTO: { id: 's02', name: '河滨广场店' },
  outShopDTO: { id: 's01', name: '梧桐路店' },
}

throwFaults({ list: 'moveOrder', account: 'store', resource: 'shopmoveapplybills' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '删除' },
  { name: '反审', change: { billState: 1, moveState: 2 } },
  { name: '同意', change: asked },
  { name: '拒绝', change: asked },
  { name: '批量审核', ...onTicked('批量审核', ['大学城店']) },
  {
    name: '生成单据',
    // The store that ships is chosen before add opens the goods.
    async start(user) {
      await user.press('添加单据')
      await choose(user, '调出机构', '河滨广场店')
      await add(user)
    },
  },
])

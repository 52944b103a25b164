import { throwFaults } from '../support/faults'
import { choose, cloudActions, onTicked, pickGoods, popupsClosed, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await user.press('编辑品项')
  await pickGoods(user, '土豆', '4')
  await popupsClosed(user)
}
const edits = [typeIn('冻鸡腿', '7'), add]

throwFaults({ list: 'stockOrderBill4cld', account: 'center', server: 'cld', resource: 'stockOrderBill' }, [
  // Going back from an order doesn't offer to save it.
  ...cloudActions(edits).filter(({ name }) => !['返回并保存', '取消复审'].includes(name)),
  { name: '取消复审', change: { billStateFlag: '3', billReState: 1 } },
  { name: '复制', edits },
  { name: '发送EDI', change: { billStateFlag: '3' } },
  { name: '批量审核', ...onTicked('批量审核', ['永顺鲜肉批发']) },
  {
    name: '生成单据',
    async start(user) {
      await user.press('添加单据')
      await choose(user, '供货商', '青禾蔬菜合作社')
      await user.press('添加品项')
      await choose(user, '添加入库仓库', '蔬菜库')
      await pickGoods(user, '土豆', '5')
    },
  },
])

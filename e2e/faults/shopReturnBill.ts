/*
 * Gives throwFaults the actions of a return to a supplier; the same add step edits a stored bill
 * and fills a new one.
 */
import { throwFaults } from '../support/faults'
import { choose, onTicked, pickGoods, popupsClosed, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await choose(user, '添加仓库', '厨房库')
  await pickGoods(user, '上海青', '4')
  await popupsClosed(user)
}
const edits = [typeIn('西红柿', '7'), add]

throwFaults({ list: 'shopReturnBill', account: 'store', resource: 'stockRtnBills' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '复审', change: { billState: 1 } },
  { name: '取消复审', change: { billState: 1, billReState: 1 } },
  { name: '批量审核', ...onTicked('批量审核', ['明细数：3']) },
  {
    name: '生成单据',
    // The supplier is chosen once 单据明细 shows that the new bill is open, and before any goods are
    // added.
    async start(user) {
      await user.press('添加单据')
      await user.page.getByText('单据明细').waitFor()
      await choose(user, '供货商', '青禾蔬菜合作社')
      await add(user)
    },
  },
])

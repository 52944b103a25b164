/*
 * Gives throwFaults the actions of an otherOut bill. Typing and adding goods make up the shared
 * edits, while the scanner case counts potatoes in an act of its own.
 */
import { throwFaults } from '../support/faults'
import { choose, countPotatoes, onTicked, pickGoods, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await choose(user, '添加仓库', '厨房库')
  await pickGoods(user, '上海青', '4')
}
const edits = [typeIn('土豆', '7'), add]

throwFaults({ list: 'otherOut', account: 'store', resource: 'otherOutBills' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '结束称重', change: { weightState: 2 }, settings: { systemParams: { sysDZCManyLower: 1 } } },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '复审', change: { billState: 1 } },
  { name: '取消复审', change: { billState: 1, billReState: 1 } },
  { name: '红外扫码', act: countPotatoes('3') },
  { name: '批量审核', ...onTicked('批量审核', ['明细数：2', '明细数：1']) },
  {
    name: '生成单据',
    async start(user) {
      await user.press('添加单据')
      // Waits for a line count such as 明细：0 before adding; the label without a digit doesn't
      // match, so a header still lacking its number isn't enough.
      await user.page.getByText(/^明细：\d/).waitFor()
      await add(user)
    },
  },
])

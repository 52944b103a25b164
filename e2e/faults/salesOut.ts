/*
 * Gives throwFaults the actions of a sales bill. The batch audit tells its bills apart by their
 * amounts, ￥481.1 and ￥20.93, so those texts must stay in step with the bills in the list.
 */
import { throwFaults } from '../support/faults'
import { choose, countPotatoes, onTicked, pickGoods, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await pickGoods(user, '上海青', '4')
}
const edits = [typeIn('土豆', '7', 1), add]

throwFaults({ list: 'salesOut', account: 'store', resource: 'salesout' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '复审', change: { billState: 1 } },
  { name: '取消复审', change: { billState: 1, billReState: 1 } },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '结束称重', change: { weightState: 2 }, settings: { systemParams: { sysDZCManyLower: 1 } } },
  { name: '红外扫码', act: countPotatoes('40', 1) },
  { name: '批量审核', ...onTicked('批量审核', ['￥481.1', '￥20.93']) },
  {
    name: '生成单据',
    // The warehouse and the customer are chosen before add, which asks for neither.
    async start(user) {
      await user.press('添加单据')
      await choose(user, '发货仓库', '厨房库')
      await choose(user, '客户', '老街火锅店')
      await add(user)
    },
  },
])

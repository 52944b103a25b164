import { throwFaults } from '../support/faults'
import { choose, onTicked, pickGoods, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  // The sending warehouse of a bill with lines can't be changed.
  const isNew = await user.page.getByRole('button', { name: '添加发货仓库' }).isVisible()
  if (isNew) await choose(user, '添加发货仓库', '蔬菜库')
  await choose(user, '添加收货仓库', '干货库')
  await pickGoods(user, '上海青', '4')
}
const edits = [typeIn('土豆', '7'), add]

throwFaults({ list: 'uniformDistributionOut', account: 'center', resource: 'distributionOutBills' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '复审', change: { billState: 1 } },
  { name: '取消复审', change: { billState: 1, billReState: 1 } },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '批量审核', ...onTicked('批量审核', ['￥585.74', '￥172.66']) },
  {
    name: '生成单据',
    async start(user) {
      await user.press('添加单据')
      await choose(user, '门店', '梧桐路店')
      await add(user)
    },
  },
])

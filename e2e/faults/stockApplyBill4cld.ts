/*
 * Gives throwFaults the actions of a stockApplyBill4cld bill. It takes the shared cloud actions
 * but drops those whose name contains 复审, then adds copying, an audit that asks first, a batch
 * audit and a new bill.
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
const edits = [typeIn('土豆', '7'), add]

throwFaults({ list: 'stockApplyBill4cld', account: 'center', server: 'cld', resource: 'applyBill' }, [
  ...cloudActions(edits).filter(({ name }) => !name.includes('复审')),
  { name: '复制', edits },
  {
    name: '审核并确认',
    press: '审核',
    settings: { systemParams: { centerApply_asksAtAudit: 1 } },
    edits,
  },
  { name: '批量审核', ...onTicked('批量审核', ['明细数：3']) },
  {
    name: '生成单据',
    // The first goods of a new bill need a receiving warehouse, which add doesn't choose.
    async start(user) {
      await user.press('添加单据')
      await user.page.getByText('单据明细').waitFor()
      await user.press('添加品项')
      await choose(user, '添加入库仓库', '蔬菜库')
      await pickGoods(user, '土豆', '5')
    },
  },
])

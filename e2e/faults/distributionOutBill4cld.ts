/*
 * Gives throwFaults the actions of a distribution bill on the cld server: the shared cloud
 * actions, sorting, stock calculation, batch actions, an attachment and a new bill. Actions that
 * ask a question carry their answers in choose. The attachment case brings its own start and act,
 * which depend on the same open menu.
 */
import { throwFaults } from '../support/faults'
import {
  choose,
  choosePicture,
  cloudActions,
  onTicked,
  pickGoods,
  popupsClosed,
  typeIn,
} from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await user.press('编辑品项')
  await pickGoods(user, '上海青', '4')
  await popupsClosed(user)
}
const edits = [typeIn('土豆', '7'), add]

throwFaults(
  { list: 'distributionOutBill4cld', account: 'center', server: 'cld', resource: 'distributionOutBills' },
  [
    ...cloudActions(edits),
    {
      name: '审核并重置',
      press: '审核',
      choose: ['审核并重置业务日期', '数量不变'],
      settings: { systemParams: { disOut_setDate4Check: 1 } },
      edits,
    },
    { name: '分拣', choose: ['已分拣'], edits },
    { name: '计算库存', edits },
    { name: '批量审核', choose: ['数量不变'], ...onTicked('批量审核', ['明细数：3']) },
    { name: '批量分拣', choose: ['已分拣'], ...onTicked('批量分拣', ['明细数：3']) },
    {
      name: '附件',
      silent: true,
      // Leaves the 更多 menu open with 上传 showing, which is what act looks for.
      async start(user) {
        await user.openBill()
        await user.page.getByText('更多', { exact: true }).first().click()
        await user.page.getByText('上传', { exact: true }).waitFor()
      },
      // The result is false, with no picture chosen, when 上传 is no longer on the page.
      async act(user) {
        if (!(await user.page.getByText('上传', { exact: true }).isVisible())) return false
        await choosePicture(user)
        return true
      },
    },
    {
      name: '生成单据',
      // Doesn't reuse add, because a new bill needs a shipping and a receiving warehouse before
      // its goods.
      async start(user) {
        await user.press('添加单据')
        await choose(user, '门店', '梧桐路店')
        await user.press('添加品项')
        await choose(user, '添加发货仓库', '蔬菜库')
        await choose(user, '添加收货仓库', '厨房库')
        await pickGoods(user, '上海青', '5')
      },
    },
  ],
)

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
  await pickGoods(user, '土豆', '4')
  await popupsClosed(user)
}
const edits = [typeIn('冻鸡腿', '7'), add]

throwFaults({ list: 'stockInBill4cld', account: 'center', server: 'cld', resource: 'stockInBill' }, [
  ...cloudActions(edits),
  { name: '复制', edits: [typeIn('冻鸡腿', '7')] },
  {
    name: '审核并重置',
    press: '审核',
    choose: ['审核并重置业务日期', '数量不变'],
    settings: { systemParams: { stockIn_resetBusDate: 1 } },
    edits,
  },
  { name: '批量审核', choose: ['数量不变'], ...onTicked('批量审核', ['永顺鲜肉批发']) },
  {
    name: '附件',
    silent: true,
    async start(user) {
      await user.openBill()
      await user.page.getByText('更多', { exact: true }).first().click()
      await user.page.getByText('附件', { exact: true }).click()
      await user.page.getByText('附件上传').waitFor()
    },
    async act(user) {
      const { page } = user
      const isStored = (await page.locator('.photo-tiles .picture').count()) > 0
      if (isStored || !(await page.getByText('附件上传').isVisible())) return false
      await choosePicture(user)
      return true
    },
  },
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

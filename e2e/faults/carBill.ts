import { throwFaults } from '../support/faults'
import { choose, onTicked, pickGoods, popupsClosed, typeIn } from '../support/steps'
import type { User } from '../support/user'

/** Adds goods that the bill doesn't have yet. */
async function add(user: User) {
  await user.press('添加品项')
  await pickGoods(user, '冻鸡腿', '4')
}

/** Changes the materials of a product: corrects one, removes one, and adds one. */
async function changeMaterials(user: User) {
  const { page } = user
  await page.locator('.line-cell', { hasText: '豆瓣酱' }).getByText('查看BOM明细>').click()
  await page.getByText('成品品项：豆瓣酱').waitFor()
  await typeIn('食用盐', '7')(user)
  await user.press('添加品项')
  await pickGoods(user, '大白菜', '3')
  await user.press('搜索品项')
  await page.getByPlaceholder('请输入搜索关键词').waitFor()
  await page.locator('.ticked-cell', { hasText: '大豆油' }).getByRole('checkbox').click()
  await user.press('删除')
  await user.settle()
  await user.press('保存')
  await page.getByPlaceholder('请输入搜索关键词').waitFor({ state: 'hidden' })
  await user.press('保存')
  await popupsClosed(user)
}

const edits = [add, changeMaterials]

throwFaults({ list: 'carBill', account: 'store', resource: 'carBill' }, [
  { name: '保存', edits },
  { name: '材料', press: '保存', edits: [changeMaterials] },
  { name: '审核', edits },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '结束称重', change: { weightState: 2 }, settings: { systemParams: { sysDZCManyLower: 1 } } },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '批量审核', ...onTicked('批量审核', ['明细数：2']) },
  {
    name: '生成单据',
    async start(user) {
      await user.press('添加单据')
      await user.page.getByText('所属机构').waitFor()
      await choose(user, '成品仓库', '厨房库')
      await choose(user, '材料仓库', '干货库')
      await add(user)
    },
  },
])

import { throwFaults } from '../support/faults'
import { choose, onTicked, popupsClosed, typeIn } from '../support/steps'
import type { User } from '../support/user'

/** Imports all lines of the newest receipt. */
async function importReceipt(user: User) {
  const { page } = user
  await page.locator('.popup-page article').first().click()
  await user.press('全选')
  await user.press('导入品项')
  await popupsClosed(user)
}

const edits = [typeIn('土豆', '4')]

throwFaults({ list: 'uniformDistributionRtnBill', account: 'store', resource: 'distributionRtn' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '反审', change: { billState: 1 } },
  { name: '复审', change: { billState: 1 } },
  { name: '取消复审', change: { billState: 1, billReState: 1 } },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '删除' },
  { name: '批量审核', ...onTicked('批量审核', ['明细数：3', '明细数：1']) },
  {
    name: '生成单据',
    async start(user) {
      await user.press('添加单据')
      await choose(user, '配送中心', '城东配送中心')
      await user.press('导入单据')
      await importReceipt(user)
    },
  },
])

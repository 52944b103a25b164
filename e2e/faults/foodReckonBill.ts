/*
 * Gives throwFaults the actions of a foodReckonBill; add supplies the dishes both for edits and
 * for a new bill.
 */
import { throwFaults } from '../support/faults'
import { popupsClosed } from '../support/steps'
import type { User } from '../support/user'

/** Picks the first dishes for the date picker's first day. */
async function add(user: User) {
  const { page } = user
  await user.press('添加品项')
  // Several 确认 buttons can be in the page at once, so the last in document order is taken.
  await page.getByRole('button', { name: '确认' }).last().click()
  await page.locator('.picker-row', { hasText: '扬州炒饭' }).click()
  // The amount is entered by pressing the key 8, not by filling a field.
  await user.press('8')
  await user.press('确定')
  await popupsClosed(user)
}

const isAudited = { billState: 1 }

throwFaults({ list: 'foodReckonBill', account: 'store', resource: 'foodReckonBill' }, [
  { name: '保存', edits: [add] },
  { name: '审核', edits: [add] },
  { name: '删除' },
  { name: '反审', change: isAudited },
  { name: '生成门店订货单', change: isAudited },
  {
    name: '生成单据',
    async start(user) {
      await user.press('添加单据')
      await user.page.getByText('整单备注').waitFor()
      await add(user)
    },
  },
])

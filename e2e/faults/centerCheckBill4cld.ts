import { throwFaults } from '../support/faults'
import { choose, cloudActions, onTicked, popupsClosed } from '../support/steps'
import type { User } from '../support/user'

/** Makes an edit that only a save by the user stores; counts are also saved in the background. */
async function memo(user: User) {
  await user.page.locator('.line-cell').first().getByLabel('编辑').click()
  await user.page.getByPlaceholder('请输入备注').fill('少两袋')
  await user.press('保存')
  await popupsClosed(user)
}

/** Counts 7 of some goods, unless an earlier attempt did; `within` selects the rows to search. */
async function count({ page }: User, goods: string, within = '.line-cell') {
  const amount = page.locator(within, { hasText: goods }).last().getByRole('button', { name: '千克' })
  if ((await amount.innerText()).startsWith('7')) return
  await amount.click()
  await page.getByRole('button', { name: '7', exact: true }).click()
  await page.getByRole('button', { name: '收起键盘' }).click()
  await page.waitForTimeout(350)
}

/**
 * Opens a page over the bill and works on it; the action then takes the work over. Repeated after a failure.
 */
const from = (open: string, work: (user: User) => Promise<void>) => async (user: User) => {
  await user.openBill()
  await user.press(open)
  await work(user)
}

const pick =
  (...goods: string[]) =>
  async ({ page }: User) => {
    for (const name of goods) {
      const row = page.locator('.picker-row', { hasText: name })
      await row.getByRole('checkbox').click()
      await row.getByRole('button').first().waitFor()
    }
  }

const edits = [memo]
const without = ['无明细删除', '取消复审']
/** Going back while the audit is being prepared cancels it, so the question to save is declined. */
const decline = ['当前单据已修改\n是否保存单据?']

throwFaults(
  { list: 'centerCheckBill4cld', account: 'center', server: 'cld', resource: 'centerCheckBill4cld' },
  [
    ...cloudActions(edits)
      .filter(({ name }) => !without.includes(name))
      .map((action) => (action.name === '审核' ? { ...action, decline } : action)),
    { name: '取消复审', change: { billStateFlag: '5' } },
    {
      name: '计数并保存',
      async act(user) {
        if (!(await user.page.locator('.line-cell').first().isVisible())) return false
        await count(user, '洋葱')
        // Waits for the background save.
        await user.settle()
        return (await user.hasLeft()) || user.press('保存')
      },
    },
    { name: '添加品项', press: '确定', start: from('添加品项', pick('上海青', '大白菜')) },
    { name: '追加', press: '确定', start: from('追加', pick('鲈鱼')) },
    {
      name: '搜索品项',
      press: '保存',
      start: from('搜索品项', (user) => count(user, '洋葱', '.popup-page .line-cell')),
    },
    { name: '实盘为0', edits },
    { name: '实盘取账存', edits },
    { name: '导入必盘品项', edits },
    { name: '导入盘点品项', edits },
    { name: '批量审核', choose: ['数量不变'], ...onTicked('批量审核', ['明细数：4']) },
    {
      name: '生成单据',
      async start(user) {
        await user.press('添加单据')
        await choose(user, '盘点仓库', '蔬菜库')
        await choose(user, '盘点分类', '周盘')
      },
    },
  ],
)

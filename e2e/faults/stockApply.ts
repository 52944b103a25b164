/*
 * Gives throwFaults the actions of a store's requisition. The approval cases use a local
 * inApproval that also sets the business type. Reducing an amount has its own act, which can run
 * again after a failure, and a new bill gets lines both from add and from a saved plan.
 */
import { throwFaults } from '../support/faults'
import { choose, onTicked, pickGoods, popupsClosed, refuseApproval, savePlan, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await choose(user, '添加仓库', '厨房库')
  await pickGoods(user, '上海青', '4')
  await user.press('保存')
  await popupsClosed(user)
}

async function importPlan(user: User) {
  const { page } = user
  await user.press('添加品项')
  await page.getByRole('button', { name: '导入常订品项' }).click()
  await page.getByText('常订品项方案', { exact: true }).click()
  await page.getByText('每日蔬菜', { exact: true }).click()
  await user.press('确定')
  await page.locator('.plan-line').first().waitFor()
  await user.press('导入')
  // 保存 is pressed only after the plan's lines have gone, which shows that the import has left its
  // page.
  await page.locator('.plan-line').first().waitFor({ state: 'hidden' })
  await user.press('保存')
  await popupsClosed(user)
}
const edits = [typeIn('西红柿', '7'), add]

/**
 * The progress is written to viewState as well, so inApproval('1') sets both fields to '1'.
 */
const inApproval = (progress: string) => ({
  settings: { systemParams: { stockApplyApproval: 1 } },
  change: { businessTypeDTO: { id: 'b3', name: '大宗采购' }, progress, viewState: progress },
})

/** Reduces the amount of a line that hasn't been ordered yet, and closes the page. */
async function reduce(user: User) {
  const { page } = user
  const line = page.locator('.line-cell', { hasText: '最终申购数量' }).filter({ hasText: '西红柿' })
  if (!(await user.press('减单'))) return false
  await user.settle()
  // 减单 was pressed but the line didn't appear, so the attempt ends here and counts as made.
  if (!(await line.isVisible())) return true
  // Whitespace is removed first, so a label and a 1.5 on separate lines still match as 已减单数量：1.5.
  const isDone = (await line.innerText()).replace(/\s/g, '').includes('已减单数量：1.5')
  if (!isDone) {
    await line.locator('input').fill('1.5')
    await line.locator('input').blur()
    await page.waitForTimeout(350)
    await user.press('减单')
    await user.settle()
  }
  // The page may have closed by itself; 返回 is pressed only while the line is still showing.
  if (await line.isVisible()) await user.press('返回')
  await user.settle()
  // False means that the reduction was already in place when this attempt began, so nothing was
  // sent again.
  return !isDone
}

throwFaults({ list: 'stockApply', account: 'store', resource: 'stockApplies' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '删除' },
  { name: '减单', change: { billState: 1 }, act: reduce },
  { name: '反审', change: { billState: 1 } },
  { name: '复审', change: { billState: 1 } },
  { name: '取消复审', change: { billState: 1, billReState: 1 } },
  { name: '复制', edits },
  { name: '存为常订品项方案', edits, act: savePlan },
  { name: '提交审批', ...inApproval('0'), edits },
  { name: '取消提交', ...inApproval('1') },
  { name: '审批通过', ...inApproval('1') },
  { name: '审批拒绝', ...inApproval('1'), act: refuseApproval },
  { name: '批量审核', ...onTicked('批量审核', ['未审核']) },
  { name: '批量复审', ...onTicked('复审', ['已审核']) },
  {
    name: '生成单据',
    async start(user) {
      await user.press('添加单据')
      await user.page.getByText('单据明细').waitFor()
      await add(user)
      await importPlan(user)
    },
  },
])

import type { Page } from '@playwright/test'
import { billFamilies } from '../src/core/pure/billFamilies'
import { billFunctions } from '../src/core/pure/permissionTables'
import { act, button, openScreen, press } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

type List = keyof typeof billFamilies

/** Revokes all permissions for these families except "view". */
async function onlyView(practice: Practice, lists: readonly List[]): Promise<void> {
  const functions = lists.flatMap((list) => {
    const { rights } = billFamilies[list]
    return [...(billFunctions.get(rights) ?? [])].map((name) => [`${rights}.${name}`, name === 'view'])
  })
  await practice.settings({ rights: Object.fromEntries(functions) })
}

async function openBill(page: Page, list: List): Promise<void> {
  await openScreen(page, list)
  await page.locator('article').first().click()
  await expect(page.getByText(/^明细：[1-9]/)).toBeVisible()
}

/** Families whose prices and totals are only visible with a permission. */
const guarded = {
  j4: [
    ...['stockInBill', 'stockOrder', 'shopReturnBill', 'checkBill', 'sendOrder', 'directOrder'],
    ...['directOrderBill', 'unifyOrder', 'uniformDistributionOut', 'uniformDistributionRtnBill'],
  ],
  cld: [
    ...['distributionOutBill4cld', 'stockInBill4cld', 'stockOrderBill4cld'],
    ...['unifyReturnBill4cld', 'centerInside4cld'],
  ],
} as Record<'j4' | 'cld', List[]>

for (const server of ['j4', 'cld'] as const) {
  test(`hides prices from users who may not see them (${server})`, async ({ page, practice }) => {
    test.slow()
    await onlyView(practice, guarded[server])
    await practice.change({ resource: 'checkbills', bill: { billState: 1, sumPLMoney: -12.5 } })
    await signIn(page, practice, server === 'cld' ? { server, account: 'center' } : {})
    const figures = page.getByText(/金额|单价|税率|税额/).filter({ visible: true })

    for (const list of guarded[server]) {
      await test.step(list, async () => {
        await openScreen(page, list)
        await expect(page.locator('article').first()).toBeVisible()
        await expect.soft(figures, 'in the list').toHaveCount(0)
        await openBill(page, list)
        await expect.soft(figures, 'in the bill').toHaveCount(0)
        await page
          .locator('.line-cell')
          .first()
          .getByRole('button', { name: /编辑|查看/ })
          .click()
        await expect(page.getByText('品项编号', { exact: true })).toBeVisible()
        await expect.soft(figures, 'in the line editor').toHaveCount(0)
        await page.goBack()
      })
    }
  })
}

test('users without the permission to save can refresh the books', async ({ page, practice }) => {
  await practice.settings({ rights: { 'shopCheckBill.save': false } })
  await signIn(page, practice)
  await openBill(page, 'checkBill')
  await act(page, '刷新账存', '确定要刷新账存吗?')
  await expect(page.getByText('刷新账存成功')).toBeVisible()
})

test('users without the permission to save can submit a bill', async ({ page, practice }) => {
  await practice.settings({ rights: { 'distributionOutBill4cld.save': false } })
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await openBill(page, 'distributionOutBill4cld')
  await act(page, '提交', '确定要提交该单据吗?')
  await expect(page.getByText('提交成功')).toBeVisible()
})

test('an auditor who may not save still needs the memo that somebody else has to write', async ({
  page,
  practice,
}) => {
  await practice.settings({
    rights: { 'shopStockInBill.save': false, 'shopStockInBill.billMemoRequired': true },
  })
  await signIn(page, practice)
  await practice.change({ resource: 'stockinbills', bill: { billMemo: '' } })
  await openBill(page, 'stockInBill')
  await press(page, '审核')
  await expect(page.getByText('请填写备注!')).toBeVisible()
  expect(await practice.requests({ m: 'editAndCheck' })).toEqual([])
})

test('offers no button to add pictures without the permission to save', async ({ page, practice }) => {
  await practice.settings({ rights: { 'shopStockInBill.save': false } })
  await signIn(page, practice)
  await openBill(page, 'stockInBill')
  await page.getByRole('tab', { name: '更多' }).click()
  await page.getByText('上传附件').click()
  await expect(page.getByText('附件上传')).toBeVisible()
  await expect(button(page, '添加图片')).toBeHidden()
})

import type { Page } from '@playwright/test'
import { amountOf, answer, button, closeAlert, pick, rowOf } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

// While the user has a popup open, a colleague completes the same action: issues, accepts or returns the goods.

const receipts = 'distributioninbills'

async function openReceipt(page: Page, practice: Practice, action: string, bill: object = {}): Promise<void> {
  await signIn(page, practice)
  await practice.change({ resource: receipts, bill })
  await button(page, '统配入库单').click()
  await page.locator('article').first().click()
  await expect(page.getByText('明细：8')).toBeVisible()
  await button(page, action).click()
}

test('issues no goods that a colleague has issued since', async ({ page, practice }) => {
  await openReceipt(page, practice, '快速领用', { billState: 1 })
  await button(page, '全选').click()
  await practice.change({ resource: receipts, bill: { receiveState: 2 } })
  await button(page, '确认').click()
  await closeAlert(page, /单据状态已改变/)
  await expect(page.getByText('快速生成部门领用')).toHaveCount(0)
  expect(await practice.requests({ m: 'quickAccess' })).toHaveLength(0)
})

test('accepts nothing over what a colleague has accepted', async ({ page, practice }) => {
  await page.clock.install()
  await practice.settings({ rights: { 'distributionInBill.SysOpenAcceptGroup': true } })
  await openReceipt(page, practice, '验收')
  const potatoes = page.locator('.acceptance', { hasText: '土豆' }).first()
  await expect(potatoes).toContainText('出库数：10')
  await potatoes.getByRole('button', { name: '修改数量' }).click()
  await button(page, '5').click()
  await practice.change({ resource: receipts, line: { checkFlag: '1', checkAmount: 8 } })
  await page.clock.fastForward(5000)
  await button(page, '确认').click()
  await expect(page.getByText('验收数据已更新，请核对后再操作')).toBeVisible()
  expect(await practice.requests({ m: 'accept' })).toHaveLength(0)
  await button(page, '已验收').click()
  await expect(potatoes).toContainText('验收：8千克')
})

test('sends no goods back that a colleague has sent back', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '统配退货单').click()
  await button(page, '合批导入').click()
  await rowOf(page, '配送中心').click()
  await pick(page, '城东配送中心')
  await button(page, '编辑').first().waitFor()
  const tick = () => page.locator('.ticked-cell', { hasText: '土豆' }).getByRole('checkbox').click()
  await tick()
  const send = async () => {
    await button(page, '生成并审核').click()
    await answer(page, '是否批量生成并审核退货单?')
  }

  await practice.change({ resource: 'distributionRtn', line: { batchStock: 12 } })
  await send()
  await closeAlert(page, /他人已修改：土豆/)
  expect(await practice.requests({ m: 'batchImport' })).toHaveLength(0)
  await expect(amountOf(page, '土豆')).toHaveValue('7')

  // The page can't be left while the goods are read for the second try: they would go back all the same.
  await tick()
  await practice.delay({ m: 'getCombinedBatchImportList' }, 2000)
  await send()
  await expect(page.getByText('加载中...')).toBeVisible()
  await page.goBack()
  await page.waitForTimeout(500)
  await expect(page.getByText('是否关闭页面?')).toBeHidden()
  await expect.poll(() => practice.requests({ m: 'batchImport' })).toHaveLength(1)
})

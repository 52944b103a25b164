import type { Page } from '@playwright/test'
import { act, amountOf, button, lineOf, pick, rowOf, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const row = (page: Page, goods: string) => page.locator('.picker-row', { hasText: goods })

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

async function openList(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice)
  await button(page, '采购退货单').click()
  await expect(page.locator('article')).toHaveCount(3)
}

/** Opens the picker for a warehouse that the bill already has lines of. */
async function openPicker(page: Page, house: string): Promise<void> {
  await button(page, '添加品项').click()
  await button(page, '添加仓库').click()
  await pick(page, house)
  await expect(row(page, '上海青')).toBeVisible()
}

test('returns goods to their supplier, with reason and photo', async ({ page, practice }) => {
  await openList(page, practice)
  await button(page, '添加单据').click()
  await button(page, '添加品项').click()
  await expect(page.getByText('请先选择供货商!')).toBeVisible()
  await rowOf(page, '供货商').click()
  await pick(page, '青禾蔬菜合作社')
  await openPicker(page, '厨房库')
  await row(page, '土豆').click()
  await button(page, '6').click()
  await button(page, '确定').click()
  await lineOf(page, '土豆').getByRole('button', { name: '编辑' }).click()
  await rowOf(page, '退货原因').click()
  await pick(page, '数量有误')
  await expect(rowOf(page, '退货原因')).toContainText('数量有误')
  await button(page, '保存').click()
  await succeed(page, '生成单据', '确定生成单据吗?', '生成单据成功')

  await expect(page).toHaveURL(/shopReturnBillDetails/)
  await type(amountOf(page, '土豆'), '5')
  await lineOf(page, '土豆').getByRole('button', { name: '编辑' }).click()
  await expect(rowOf(page, '退货原因')).toContainText('数量有误')
  await button(page, '添加图片').click()
  await page.getByText('拍摄').click()
  await expect(page.locator('.photo-tiles img')).toHaveCount(1)
  await button(page, '保存').last().click()
  await expect(rowOf(page, '退货原因')).toBeHidden()
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await expect(lineOf(page, '土豆').locator('input')).toHaveCount(0)
  await succeed(page, '反审', '确定要反审该单据吗?', '反审成功')
  await expect(amountOf(page, '土豆')).toHaveValue('5')

  const { bills } = await practice.held('stockRtnBills')
  expect(bills.at(-1)?.details).toMatchObject([
    { busUnitOutAmount: 5, images: [{}], additional: { refuseReasonDTO: { name: '数量有误' } } },
  ])
})

test('returns manually added goods at their own price, also in another unit', async ({ page, practice }) => {
  await practice.settings({ rights: { 'stockOrderBill.sysstockordermodifyunit': true } })
  await openList(page, practice)
  await page.locator('article').first().click()
  await expect(lineOf(page, '西红柿')).toContainText('含税金额：￥12.21')
  await openPicker(page, '厨房库')
  await row(page, '三黄鸡').click()
  await page.locator('.keypad-line', { hasText: '只' }).click()
  await button(page, '7').click()
  await expect(page.locator('.keypad-line', { hasText: '只' })).toHaveText('7只')
  await expect(page.locator('.keypad-line', { hasText: '三黄鸡' })).toHaveText('三黄鸡0千克')
  await page.setViewportSize({ width: 667, height: 375 })
  await expect(button(page, '下一个')).toBeInViewport({ ratio: 1 })
  await page.setViewportSize({ width: 375, height: 667 })
  await row(page, '西红柿').click()
  await button(page, '0').click()
  await page.locator('.keypad-line').getByRole('button', { name: '千克' }).click()
  await page.getByText('箱', { exact: true }).last().click()
  await button(page, '确定').click()
  await expect(amountOf(page, '西红柿')).toHaveValue('2')
  await expect(lineOf(page, '西红柿')).toContainText('含税金额：￥122.2')

  // Deleting the bill works while an amount is being edited.
  await amountOf(page, '西红柿').focus()
  await succeed(page, '删除', '确定要删除该单据吗?', '删除成功')
})

test('never changes returns that were created by another system', async ({ page, practice }) => {
  await openList(page, practice)
  await page.locator('article').last().click()
  await expect(lineOf(page, '土豆')).toContainText('3千克')
  await expect(lineOf(page, '土豆').locator('input')).toHaveCount(0)
  await expect(page.locator('.bill-btn')).not.toContainText('删除')
  await openPicker(page, '厨房库')
  await row(page, '土豆').click()
  await expect(page.getByText('该品项数量不能修改!')).toBeVisible()
})

test('follows a return that the audit moves to a new id or closes', async ({ page, practice }) => {
  await practice.settings({ systemParams: { storesAuditedAnew: true } })
  await openList(page, practice)
  await page.locator('article').first().click()
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await succeed(page, '反审', '确定要反审该单据吗?', '反审成功')
  await practice.settings({ systemParams: { closesAudited: true } })
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await expect(page).toHaveURL(/shopReturnBill$/)
})

test('stores the reason of a return while its goods are at the scale', async ({ page, practice }) => {
  await openList(page, practice)
  await practice.change({ resource: 'stockRtnBills', bill: { weightState: 1 } })
  await page.locator('article').first().click()
  await button(page, '查看').first().click()
  await rowOf(page, '退货原因').click()
  await pick(page, '数量有误')
  await button(page, '保存').last().click()
  await succeed(page, '保存', '确定要保存该单据吗?', '保存成功')
  const { bills } = await practice.held('stockRtnBills')
  expect(JSON.stringify(bills.at(-1))).toContain('数量有误')
})

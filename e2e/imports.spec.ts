import type { Page } from '@playwright/test'
import { answer, button } from './support/bill'
import { openSection } from './support/gallery'
import { expect, test } from './support/practice'

const rows = (page: Page) => page.locator('.picker-row')
const log = (page: Page) => page.locator('output').first()

async function open(page: Page, name: string): Promise<void> {
  await openSection(page, 'Imports')
  await page.getByText(name, { exact: true }).click()
}

test('ticks goods one by one, or all that the search finds', async ({ page }) => {
  await open(page, '选择盘点品项')
  await rows(page).nth(1).click()
  await button(page, '全选').click()
  await expect(page.getByRole('checkbox', { checked: false })).toHaveCount(0)
  await button(page, '取消全选').click()
  await button(page, '确定').click()
  await expect(page.getByText('请选择品项!')).toBeVisible()
  await rows(page).nth(2).getByRole('checkbox').click()
  await page.getByRole('switch').click()
  await button(page, '确定').click()
  await expect(log(page)).toHaveText('[ "小葱", "1" ]')
})

test('starts a search at the top, also if it finds the same ticked goods first', async ({ page }) => {
  await open(page, '选择盘点品项')
  await rows(page).first().click()
  const list = page.locator('.paged-rows')
  await list.evaluate((element) => element.scrollTo(0, 300))
  await page.getByPlaceholder('请输入搜索关键词').press('Enter')
  await expect.poll(() => list.evaluate(({ scrollTop }) => scrollTop)).toBe(0)
})

test('picks products with their BOM, changes the BOM, and never accepts a product without an amount', async ({
  page,
}) => {
  await open(page, '选择成品BOM')
  await rows(page).nth(1).click()
  await button(page, '2').click()
  await page.locator('.item-number-keyboard-pro').getByText('标准').click()
  await page.locator('.van-action-sheet').getByText('少油').click()
  await button(page, '下一个').click()
  await button(page, '3').click()
  // Rows far from the active one aren't drawn.
  const tickFirst = async () => {
    await page.locator('.paged-rows').evaluate((list) => list.scrollTo(0, 0))
    await rows(page).filter({ hasText: '上海青' }).getByRole('checkbox').click()
  }
  await tickFirst()
  await button(page, '确定').click()
  await expect(page.getByText('请填写数量!')).toBeVisible()
  await expect(page.locator('.item-number-keyboard-pro')).toBeVisible()
  await tickFirst()
  await button(page, '确定').click()
  await expect(log(page)).toHaveText('[ [ "大白菜（少油）", 2 ], [ "小葱（标准）", 3 ] ]')
})

test('shows that bills are being read, not that there are none', async ({ page }) => {
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route(/stockinbills/, async (route) => {
    await released
    await route.fallback()
  })
  await open(page, '导入单据')
  await expect(page.getByText('选择导入单据')).toBeVisible()
  await expect(page.getByText('暂无可导入单据')).toHaveCount(0)
  const layerOf = (name: string) =>
    page.locator(name).evaluate((element) => Number(getComputedStyle(element).zIndex))
  expect(await layerOf('.van-toast')).toBeGreaterThan(await layerOf('.popup-page'))
  release()
  await expect(page.locator('article').first()).toBeVisible()
})

test('a new search for bills starts at the top', async ({ page }) => {
  await page.setViewportSize({ width: 375, height: 300 })
  await open(page, '导入单据')
  await expect(page.locator('article').first()).toBeVisible()
  const list = page.locator('.import-page .lo-app-container')
  await list.evaluate((element) => element.scrollTo(0, 100))
  await button(page, '查询').click()
  await expect.poll(() => list.evaluate(({ scrollTop }) => scrollTop)).toBe(0)
})

test('imports ticked lines from another bill', async ({ page }) => {
  await open(page, '导入单据')
  const bill = page.locator('article').first()
  await bill.click()
  await button(page, '导入品项').click()
  await expect(page.getByText('请选择导入品项')).toBeVisible()
  await page.locator('.ticked-cell').first().click()
  // The ticks are still there when the bill is opened again.
  await page.goBack()
  await expect(page.locator('.ticked-cell')).toHaveCount(0)
  await button(page, '查询').click()
  await answer(page, '重新查询会清空已选品项,是否继续?', '取消')
  await bill.click()
  await expect(page.getByRole('checkbox').first()).toBeChecked()
  await button(page, '导入品项').click()
  await expect(log(page)).toHaveText('[ [ "大白菜", 2.01, true ] ]')
})

test('fills a pair of warehouses', async ({ page }) => {
  await open(page, '仓库对')
  await button(page, '添加收货仓库').click()
  await expect(page.getByText('请先选择发货仓库!')).toBeVisible()
  await button(page, '添加发货仓库').click()
  await page.getByText('冻品库', { exact: true }).click()
  await button(page, '添加收货仓库').click()
  await page.locator('.paged-rows').getByText('吧台').click()
  await expect(log(page)).toHaveText('[ "冻品库", "吧台" ]')
})

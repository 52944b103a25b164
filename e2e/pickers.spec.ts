import type { Locator, Page } from '@playwright/test'
import { answer, button } from './support/bill'
import { openSection } from './support/gallery'
import { expect, test } from './support/practice'

const row = (page: Page, name: string) => page.locator('.paged-rows').getByText(name, { exact: true })
const log = (page: Page, at = 0) => page.locator('output').nth(at)

test('finds goods by a typed text, and again after a failure', async ({ page, practice }) => {
  await openSection(page, 'Lookups')
  const goods = { path: '/goods', verb: 'GET' } as const

  await practice.refuse(goods, { message: '读取失败' })
  await page.getByText('品项', { exact: true }).click()
  await button(page, '确认').click()
  await expect(page.locator('.paged-rows')).toHaveCount(0)

  await page.getByText('品项', { exact: true }).click()
  await expect(row(page, '上海青')).toBeVisible()

  await page.getByRole('searchbox').fill('菜')
  await page.keyboard.press('Enter')
  await expect(row(page, '上海青')).toHaveCount(0)
  await page.waitForTimeout(600)
  const asked = await practice.requests(goods)
  expect(asked.map(({ query }) => query.keyword).slice(2)).toEqual(['菜'])
  await row(page, '大白菜').click()
  await expect(log(page)).toHaveText('大白菜')
  await expect(page.locator('.paged-rows')).toHaveCount(0)
})

test('keeps ticks through searches, and drops them when the user goes back', async ({ page }) => {
  await openSection(page, 'Lookups')
  const open = () => page.getByText('多个品项').click()

  await open()
  await row(page, '小葱').click()
  await page.getByRole('searchbox').fill('土豆')
  await row(page, '小葱').waitFor({ state: 'detached' })
  await page.getByRole('checkbox').click()
  await button(page, '确定').click()
  await expect(log(page, 1)).toHaveText('[ "小葱", "土豆" ]')

  await open()
  await row(page, '小葱').click()
  await row(page, '洋葱').click()
  // A tap beside the panel.
  await page.mouse.click(20, 300)
  await answer(page, '是否关闭页面?')
  await expect(page.locator('.paged-rows')).toHaveCount(0)

  await open()
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(2)
  await button(page, '确定').click()
  await expect(log(page, 1)).toHaveText('[ "小葱", "土豆" ]')
})

test('types amounts into 2,000 goods, and draws only those in view', async ({ page }) => {
  await openSection(page, 'Pickers')
  await page.getByText('选择品项').click()
  const rows = page.locator('.paged-rows .picker-row')
  const active = page.locator('.picker-row.active')
  const press = async (...keys: string[]) => {
    for (const name of keys) await page.getByRole('dialog').getByRole('button', { name, exact: true }).click()
  }
  await expect(rows.first()).toBeVisible()
  await rows.first().click()
  await press('1', '.', '5')

  await page.locator('.paged-rows').evaluate((list) => list.scrollTo(0, 1e6))
  await expect(page.getByText('没有更多了')).toBeInViewport()
  expect(await rows.count()).toBeLessThan(20)
  await press('下一个')
  const top = async (place: Locator) => Math.round((await place.boundingBox())?.y ?? 0)
  await expect.poll(() => top(active)).toBe(await top(page.locator('.paged-rows').last()))
  await press('2', '上一个', '上一个', '0', '下一个', '下一个', '3', '确定')
  await expect(log(page)).toHaveText('[ [ "上海青", 1.5 ], [ "大白菜", 2 ], [ "小葱", 3 ] ]')
})

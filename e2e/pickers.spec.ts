import type { Locator, Page } from '@playwright/test'
import { answer, button, openScreen, pick } from './support/bill'
import { openSection } from './support/gallery'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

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

test('stays where the user has scrolled to while further pages arrive', async ({ page }) => {
  await page.route(/\/goods\?/, async (route) => {
    const query = new URL(route.request().url()).searchParams
    const [start, size] = [Number(query.get('start')), Number(query.get('size'))]
    const goods = Array.from({ length: size }, (_, index) => ({
      id: start + index,
      name: `货${start + index}`,
    }))
    if (start) await page.waitForTimeout(300)
    await route.fulfill({ json: { result: true, data: { goods } } })
  })
  await openSection(page, 'Lookups')
  await page.getByText('品项', { exact: true }).click()
  await row(page, '货0').hover()
  const list = page.locator('.paged-rows')
  const placeIn = () => list.evaluate(({ scrollTop }) => scrollTop)
  for (let turn = 0; turn < 12; turn++) {
    await page.mouse.wheel(0, 500)
    await page.waitForTimeout(100)
  }
  await page.waitForTimeout(1000)
  const place = await placeIn()
  await page.waitForTimeout(1000)
  expect(await placeIn()).toBe(place)
})

test('loads only the pages near the view, however quickly they arrive', async ({ page }) => {
  const starts: number[] = []
  await page.route(/\/goods\?/, async (route) => {
    const start = Number(new URL(route.request().url()).searchParams.get('start'))
    starts.push(start)
    const goods = Array.from({ length: 50 }, (_, index) => ({
      id: start + index,
      name: `货${start + index}`,
    }))
    await route.fulfill({ json: { result: true, data: { goods } } })
  })
  await openSection(page, 'Lookups')
  await page.getByText('品项', { exact: true }).click()
  await row(page, '货0').hover()
  await page.mouse.wheel(0, 3000)
  await expect.poll(() => starts.length).toBeGreaterThan(1)
  await page.waitForTimeout(1000)
  expect(starts).toEqual([0, 50])
})

test('loads goods until they fill the phone, after a turn as well as after a search for higher rows', async ({
  page,
  practice,
}) => {
  await page.setViewportSize({ width: 667, height: 375 })
  await signIn(page, practice)
  await page.route(/\/shoporderdetails/, async (route) => {
    const { start } = route.request().postDataJSON() as { start: number }
    const spec = route.request().postData()?.includes('箱') ? '每箱二十四袋'.repeat(15) : '袋'
    const shopOrderBillDetails = Array.from({ length: 10 }, (_, index) => ({
      goodsDTO: { id: `${start + index}`, name: `货${start + index}`, code: 'A', spec },
    }))
    await route.fulfill({ json: { result: true, data: { shopOrderBillDetails } } })
  })
  await openScreen(page, 'createShopOrder')
  await expect(page.getByText('每日蔬菜')).toBeVisible()
  await button(page, '添加品项').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await page.getByText('蔬菜', { exact: true }).click()
  await page.getByText('叶菜', { exact: true }).click()
  await page.waitForTimeout(500)
  await page.setViewportSize({ width: 375, height: 860 })
  const list = page.locator('.paged-rows').last()
  const fillsPhone = () =>
    expect
      .poll(() => list.evaluate(({ scrollHeight, clientHeight }) => scrollHeight > clientHeight))
      .toBe(true)
  await fillsPhone()

  const field = page.getByPlaceholder('请输入搜索关键词').last()
  for (const [text, spec] of [
    ['箱', '每箱'],
    ['', '袋'],
  ] as const) {
    await field.fill(text)
    await field.press('Enter')
    await expect(page.locator('.picker-row').first()).toContainText(spec)
    await page.waitForTimeout(300)
  }
  await fillsPhone()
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

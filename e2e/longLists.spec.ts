import type { Page } from '@playwright/test'
import { answer, button, openScreen } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const card = (page: Page, name: number) =>
  page.locator('article').filter({ has: page.getByText(`${name}`, { exact: true }) })
const cards = (page: Page) => page.locator('article')
const scroller = (page: Page) => page.locator('.bill-list .lo-app-container')
const placeIn = (page: Page) => scroller(page).evaluate(({ scrollTop }) => Math.round(scrollTop))

/** Shows 120 store orders, and returns the start of each page that the list requests. */
async function openLongList(
  page: Page,
  practice: Practice,
  billAt: (place: number) => object = () => ({}),
): Promise<number[]> {
  await signIn(page, practice)
  const starts: number[] = []
  await page.route('**/shoporders/users/*', async (route) => {
    if (route.request().method() !== 'POST') return route.fallback()
    const { start } = route.request().postDataJSON() as { start: number }
    starts.push(start)
    const shopOrderBills = Array.from({ length: Math.min(50, 120 - start) }, (_, index) => {
      const name = `${start + index}`
      return { id: `bill ${name}`, shopDTO: { name }, billState: 0, ...billAt(start + index) }
    })
    await route.fulfill({ json: { result: true, data: { shopOrderBills } } })
  })
  await button(page, '门店订货单').click()
  await expect(cards(page).first()).toBeVisible()
  return starts
}

async function scrollTo(page: Page, name: number): Promise<void> {
  await expect(async () => {
    const isThere = await card(page, name).count()
    if (!isThere) await scroller(page).evaluate((element) => element.scrollBy(0, 400))
    await expect(card(page, name)).toHaveCount(1, { timeout: 100 })
  }).toPass()
  await card(page, name).scrollIntoViewIfNeeded()
}

test('a list keeps its scroll position while its user views a bill or creates a new one', async ({
  page,
  practice,
}) => {
  const [bill] = (await practice.held('shoporders')).bills
  const starts = await openLongList(page, practice, (place) => (place === 70 ? { id: bill?.id } : {}))
  await scrollTo(page, 70)
  const place = await placeIn(page)
  expect(starts).toEqual([0, 50])

  await card(page, 70).click()
  await expect(page.getByText(/^明细：/)).toBeVisible()
  await page.goBack()
  await expect(card(page, 70)).toBeInViewport()
  // The list reads all pages again that had been loaded.
  await expect.poll(() => starts).toEqual([0, 50, 0, 50])
  await expect.poll(() => placeIn(page)).toBe(place)

  await button(page, '添加单据').click()
  await expect(page.getByText('新增门店订货单')).toBeVisible()
  await page.goBack()
  await answer(page, /是否关闭页面/)
  await expect(card(page, 70)).toBeInViewport()
  expect([await placeIn(page), starts.length]).toEqual([place, 4])
})

test('batch mode begins with the next bill that it shows, and leads back to where its user has been', async ({
  page,
  practice,
}) => {
  await openLongList(page, practice, (place) => ({ billState: place >= 30 && place % 5 === 0 ? 0 : 1 }))
  const turnBatch = () => button(page, '批量操作').click()
  await turnBatch()
  await expect(card(page, 0)).toHaveCount(0)
  await turnBatch()
  await expect(card(page, 0)).toBeInViewport()

  await scrollTo(page, 12)
  const place = await placeIn(page)
  await turnBatch()
  await expect(card(page, 30)).toBeInViewport()
  await turnBatch()
  await expect(card(page, 12)).toBeInViewport()
  await expect.poll(async () => Math.abs((await placeIn(page)) - place)).toBeLessThan(3)

  await turnBatch()
  await card(page, 45).evaluate((element) => element.scrollIntoView())
  await turnBatch()
  await expect(card(page, 46)).toBeInViewport()
})

test('hiding bills in batch mode loads further pages', async ({ page, practice }) => {
  const openBills = [10, 20, 60, 75, 90, 110]
  await openLongList(page, practice, (place) => ({ billState: openBills.includes(place) ? 0 : 1 }))
  await button(page, '批量操作').click()
  await expect(page.getByText('没有更多了')).toBeAttached()
  await expect(cards(page)).toHaveCount(openBills.length)
})

test('a filter applied far down the list requests only the first page', async ({ page, practice }) => {
  const starts = await openLongList(page, practice)
  await scrollTo(page, 30)
  await page.getByText('审核状态', { exact: true }).click()
  await page.getByText('未审核', { exact: true }).last().click()
  await expect(card(page, 0)).toBeInViewport()
  await expect.poll(() => placeIn(page)).toBe(0)
  expect(starts).toEqual([0, 0])
})

test('a search in a long bill starts at its first hit, however far its user has scrolled', async ({
  page,
  practice,
}) => {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  const [bill] = (await practice.held('centerInside4cld')).bills
  await openScreen(page, `centerInside4cldDetails?orderId=${bill?.id}`)
  await button(page, '搜索品项').click()
  const list = page.locator('.popup-page .lo-app-container')
  await expect(list.locator('.line-cell').first()).toBeVisible()
  await list.evaluate((element) => element.scrollTo(0, 1000))
  await page.locator('.popup-page').getByPlaceholder('请输入搜索关键词').fill('土豆')
  await expect.poll(() => list.evaluate(({ scrollTop }) => scrollTop)).toBe(0)
})

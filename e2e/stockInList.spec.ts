import type { Page } from '@playwright/test'
import { answer, button, closeAlert } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const row = (page: Page, name: string) => page.getByText(name, { exact: true }).last()
const entry = (page: Page, name: string) => page.locator('.paged-rows').getByText(name, { exact: true })
const card = (page: Page, supplier: string) => page.locator('article', { hasText: supplier })

const [meat, oil, greens] = ['永顺鲜肉批发', '丰源粮油', '青禾蔬菜合作社'] as const

const lists = { verb: 'POST', path: '/stockinbills/users/' } as const
const sentLast = async (practice: Practice) =>
  (await practice.requests(lists)).at(-1)?.body as Record<string, unknown>

async function openList(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice)
  await button(page, '采购入库单').click()
  await expect(card(page, meat)).toBeVisible()
}

async function choose(page: Page, name: string, value: string): Promise<void> {
  await row(page, name).click()
  await row(page, value).click()
}

test('applies confirmed filters only', async ({ page, practice }) => {
  await openList(page, practice)
  await choose(page, '审核状态', '未审核')
  await expect(card(page, oil)).toBeHidden()

  await button(page, '搜索').click()
  await row(page, '仓库').click()
  await expect(page.getByText('请选择入库机构！')).toBeVisible()
  await row(page, '供货商').click()
  await entry(page, meat).click()
  await row(page, '采购人').click()
  await page.locator('.paged-rows .van-cell').first().click()
  await button(page, '确定').click()
  await expect(card(page, greens)).toBeHidden()
  await expect(card(page, meat)).toBeVisible()
  await expect(button(page, '搜索')).toHaveAttribute('aria-pressed', 'true')
  const confirmed = await sentLast(practice)
  expect(confirmed).toMatchObject({
    billState: '0',
    reCheckState: null,
    progress: null,
    start: 0,
    length: 50,
  })
  expect(confirmed).toHaveProperty('stockEmpId', expect.stringMatching(/./))

  await button(page, '搜索').click()
  await row(page, meat).click()
  await entry(page, oil).click()
  await expect(row(page, oil)).toBeVisible()
  await page.goBack()
  await choose(page, '复审状态', '未复审')
  // The purchaser only applies to the first request after the filter page.
  const { stockEmpId: _asked, ...kept } = confirmed
  await expect.poll(() => sentLast(practice)).toEqual({ ...kept, reCheckState: '0' })

  await button(page, '搜索').click()
  await expect(page.locator('.popup-page').getByText(meat)).toBeVisible()
  await button(page, '重置').click()
  await button(page, '确定').click()
  await expect(card(page, greens)).toBeVisible()
  await expect(button(page, '搜索')).toHaveAttribute('aria-pressed', 'false')
})

test('keeps its state while the user views a bill', async ({ page, practice }) => {
  await openList(page, practice)
  await choose(page, '审核状态', '未审核')
  await expect(card(page, oil)).toBeHidden()
  await card(page, meat).click()
  await expect(page.getByText('明细：3')).toBeVisible()
  await page.goBack()
  await answer(page, '是否关闭页面?')
  await expect(page.getByRole('button', { name: '审核状态' })).toContainText('未审核')
  await expect(card(page, meat)).toBeVisible()
  await expect(card(page, oil)).toBeHidden()
})

test('repeats the request that filled the list for further pages, and shows no bill twice', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  const starts: number[] = []
  await page.route('**/stockinbills/users/*', async (route) => {
    const { start } = route.request().postDataJSON()
    starts.push(start)
    // Two new bills have shifted all others before the second page is loaded.
    const first = start && start - 2
    const storeBills = Array.from({ length: start ? 7 : 50 }, (_, index) => {
      const name = `${first + index}`
      return { id: name, supplierDTO: { name } }
    })
    await route.fulfill({ json: { result: true, data: { storeBills } } })
  })
  await button(page, '采购入库单').click()
  await expect(page.locator('article').first()).toBeVisible()
  await expect(async () => {
    await page.locator('article').last().scrollIntoViewIfNeeded()
    await expect(page.getByText('没有更多了')).toBeInViewport({ timeout: 100 })
  }).toPass()
  // Bills further up aren't drawn.
  const last = Array.from({ length: 9 }, (_, index) => `${46 + index}`)
  await expect
    .poll(async () =>
      (await page.locator('article h3').allInnerTexts()).slice(-9).map(parseFloat).map(String),
    )
    .toEqual(last)
  expect(starts).toEqual([0, 50])
})

test('audits the ticked bills after the questions of the server', async ({ page, practice }) => {
  await practice.settings({
    systemParams: { sysWorkDateCheckDay: 3, sysStockInPriceIsZeroPrompt: true },
    rights: { 'shopStockInBill.checkNotWorkDate': true, 'shopStockInBill.stockInBillForceCheck': false },
  })
  await openList(page, practice)
  const answerWith = (m: string, data: unknown) =>
    page.route(`**/stockinbills?*m=${m}*`, (route) => route.fulfill({ json: { result: true, data } }))

  await button(page, '批量操作').click()
  await button(page, '批量审核').click()
  await card(page, meat).click()
  await card(page, greens).click()
  // Agreeing to a lost answer must not skip the check.
  await practice.break({ m: 'getCheckNotWorkDate' }, 'page')
  await button(page, '批量审核').click()
  await closeAlert(page, '请求失败！')
  expect(await practice.requests({ m: 'getCheckOverTime' })).toEqual([])
  await practice.break({ m: 'getCheckOverTime' }, 'error')
  await button(page, '批量审核').click()
  await closeAlert(page, '请求失败！')
  await answerWith('getCheckOverTime', '2')
  await button(page, '批量审核').click()
  await expect(page.getByText('入库时间超过3天，如需入库请联系管理人员')).toBeVisible()
  await expect(button(page, '强制入库')).toBeHidden()
  await button(page, '取消').click()

  await practice.refuse({ m: 'getCheckNotWorkDate' }, { message: '业务日期不是今天' })
  await answerWith('getCheckOverTime', '1')
  await answerWith('getBill4MoneyIsZero', 'CGRK1')
  await button(page, '批量审核').click()
  await answer(page, '业务日期不是今天，是否继续审核？')
  await answer(page, '入库时间超过3天，确认是否入库?')
  await answer(page, '存在非赠品价格为0的单据，是否继续审核?CGRK1')
  await answer(page, '审核成功')
  await expect(card(page, meat)).toContainText('已审核')
  await expect(button(page, '添加单据')).toBeVisible()
  const [audit, ...more] = await practice.requests({ m: 'batchCheck' })
  expect(audit?.body).toHaveLength(2)
  expect(more).toEqual([])
})

test('evaluates the suppliers of the ticked bills', async ({ page, practice }) => {
  await practice.settings({ systemParams: { sysSupplierEvaluate: 2 } })
  await openList(page, practice)
  await button(page, '批量操作').click()
  await card(page, oil).click()
  await card(page, meat).click()
  await button(page, '批量评价').click()
  await answer(page, '是否确认评价选中的单据?只能对已审核未评价且未月结的单据进行评价')
  await expect(page.getByText('2个')).toBeVisible()
  await expect(page.locator('.popup-page').getByText(oil)).toBeVisible()
})

test('a list with a new filter starts at its top', async ({ page, practice }) => {
  await page.setViewportSize({ width: 375, height: 420 })
  await openList(page, practice)
  const scroller = page.locator('.bill-list .lo-app-container')
  const top = () => scroller.evaluate((element) => element.scrollTop)
  await scroller.evaluate((element) => element.scrollTo(0, 100))
  expect(await top()).toBe(100)
  await choose(page, '审核状态', '未审核')
  await expect.poll(top).toBe(0)
})

import type { Page } from '@playwright/test'
import { answer, button, lineOf, pick, pickAmount, rowOf, scan, type } from './support/bill'
import { openNotification as open } from './support/notifications'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

async function openBills(page: Page, practice: Practice): Promise<string[]> {
  await practice.settings({ rights: { 'shopStockInBill.billMemoRequired': false } })
  await signIn(page, practice)
  await button(page, '采购入库单').click()
  await expect(page.locator('article').first()).toBeVisible()
  return (await practice.held('stockinbills')).bills.map(({ id }) => String(id)).reverse()
}

const figure = (page: Page) => page.locator('.line-cell input').first()
const leaving = '若已修改,请先保存单据'

test('a notification asks before it takes the user away from a bill that he has changed', async ({
  page,
  practice,
}) => {
  const [, second] = await openBills(page, practice)
  await page.locator('article').first().click()
  await type(figure(page), '7')
  const first = page.url()
  for (const extras of [{}, { billType: 'stockInBill', billId: second }]) {
    await open(page, extras)
    await answer(page, leaving, '取消')
    expect(page.url()).toBe(first)
    await expect(figure(page)).toHaveValue('7')
  }
  await open(page, { billType: 'stockInBill', billId: second })
  await answer(page, leaving)
  await expect(page).toHaveURL(`/#/stockInBillDetails?orderId=${second}`)

  // Going back from there doesn't lead to the list without a question either.
  await type(figure(page), '8')
  await page.goBack()
  await answer(page, leaving, '取消')
  await expect(figure(page)).toHaveValue('8')
  await page.goBack()
  await answer(page, leaving)
  await expect(page).toHaveURL(first)
  // Nothing has been changed since, so there is no question.
  await expect(page.getByText('明细：3')).toBeVisible()
  await open(page, {})
  await expect(page).toHaveURL(/#\/main\/home$/)
})

test('a notification about the open bill reloads it, and keeps the unsaved edits', async ({
  page,
  practice,
}) => {
  const [first] = await openBills(page, practice)
  await page.locator('article').first().click()
  await type(figure(page), '7')
  await practice.change({ resource: 'stockinbills', bill: { supplierDTO: { id: 'p3', name: '海利水产行' } } })
  await open(page, { billType: 'stockInBill', billId: first })
  await page.getByText('单据信息').click()
  await expect(rowOf(page, '供货商')).toContainText('海利水产行')
  await expect(figure(page)).toHaveValue('7')

  await practice.change({ resource: 'stockinbills', bill: { billState: 1 } })
  await open(page, { billType: 'stockInBill', billId: first })
  await answer(page, '以下修改无法保存')
  await expect(page.getByText('已审核')).toBeVisible()
  await expect(button(page, '保存')).toHaveCount(0)
})

test('a notification tapped during a save opens after the user has read the result', async ({
  page,
  practice,
}) => {
  const [, second, third] = await openBills(page, practice)
  const save = async () => {
    await practice.delay({ verb: 'PUT', path: '/stockinbills' }, 1000)
    const saving = page.waitForRequest((request) => request.method() === 'PUT')
    await button(page, '保存').click()
    await answer(page, '确定要保存该单据吗?')
    await saving
    await open(page, { billType: 'stockInBill', billId: third })
    await page.waitForTimeout(150)
    await open(page, { billType: 'stockInBill', billId: second })
  }
  await page.locator('article').first().click()
  await type(figure(page), '7')
  const first = page.url()
  await practice.refuse({ verb: 'PUT', path: '/stockinbills' }, { message: '单据已锁定' })
  await save()
  await answer(page, '单据已锁定')
  await answer(page, leaving, '取消')
  await expect(figure(page)).toHaveValue('7')

  await save()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(page.url()).toBe(first)
  await expect(page).toHaveURL(`/#/stockInBillDetails?orderId=${second}`)
  await page.goBack()
  await expect(page).toHaveURL(first)
})

test('a notification opens its screen after the user has saved the bill on the way', async ({
  page,
  practice,
}) => {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await button(page, '中心采购入库单').click()
  await page.locator('article').first().click()
  await type(figure(page), '7')
  const saved = page.waitForResponse((response) => response.request().method() === 'PUT')
  await open(page, {})
  await answer(page, '是否保存单据?')
  await saved
  await expect(page).toHaveURL(/#\/main\/home$/)
  await page.goBack()
  await expect(figure(page)).toHaveValue('7')
})

test('a notification keeps the ticks in a list', async ({ page, practice }) => {
  const [first] = await openBills(page, practice)
  await button(page, '批量操作').click()
  const bill = page.locator('article').nth(1)
  await bill.click()
  await open(page, {})
  await expect(page).toHaveURL(/#\/main\/home$/)
  await page.goBack()
  await expect(bill.getByRole('checkbox')).toBeChecked()
  await open(page, { billType: 'stockInBill', billId: first })
  await expect(page.getByText('明细：3')).toBeVisible()
  await page.goBack()
  await answer(page, leaving)
  await expect(bill.getByRole('checkbox')).toBeChecked()

  // Opening the list again from home resets it.
  await page.goBack()
  await button(page, '采购入库单').click()
  await expect(bill).toBeVisible()
  await expect(bill.getByRole('checkbox')).toHaveCount(0)
})

test("a notification whose question is replaced by an alert doesn't affect later navigation", async ({
  page,
  practice,
}) => {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.goto('/#/dispatchBill4cld')
  await page.locator('article').first().click()
  await type(figure(page), '7')
  await practice.delay({ path: '/suppliers' }, 1000)
  await practice.refuse({ path: '/suppliers' }, { message: '没有找到' })
  await button(page, '发货机构：').first().click()
  await open(page, {})
  await expect(page.getByText('当前单据已修改')).toBeVisible()
  await answer(page, '没有找到')
  await button(page, '已放弃').click()
  await expect(page).toHaveURL(/GiveUpOrder/)
})

test('a notification keeps a new bill, and the goods that are being picked for it', async ({
  page,
  practice,
}) => {
  await openBills(page, practice)
  await button(page, '添加单据').click()
  await page.getByText('供货商', { exact: true }).click()
  await pick(page, '海利水产行')
  await button(page, '添加品项').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await pickAmount(page, '上海青', '3')
  await open(page, {})
  await answer(page, leaving, '取消')
  await expect(page.locator('.picker-row', { hasText: '上海青' })).toContainText('3')
  await open(page, {})
  await answer(page, leaving)
  await expect(page).toHaveURL(/#\/main\/home$/)
  await expect(page.locator('.popup-page, .popup-panel')).toHaveCount(0)
})

test('a declined notification leaves the way back from a popup as it was', async ({ page, practice }) => {
  await openBills(page, practice)
  await page.locator('article').first().click()
  await button(page, '搜索品项').click()
  const search = page.locator('.popup-page')
  await type(search.locator('.line-cell input').first(), '9')
  await page.goBack()
  await expect(page.getByText(leaving)).toBeVisible()
  await open(page, {})
  await expect(page.locator('.question-2')).toBeVisible()
  await answer(page, leaving, '取消')

  await page.goBack()
  await answer(page, leaving)
  await expect(search).toHaveCount(0)
  await expect(page.locator('.van-dialog')).toBeHidden()
  await expect(page.getByText('明细：3')).toBeVisible()
})

test("a notification that replaces a message doesn't interrupt a count", async ({ page, practice }) => {
  await openBills(page, practice)
  await page.locator('article').first().click()
  await button(page, '红外扫码').click()
  const count = lineOf(page, '土豆').last().locator('input').last()
  const potatoes = '6901101000000'
  await scan(page, potatoes)
  await expect(count).toHaveValue('41')
  await practice.refuse({ m: 'getGoodsByBarCode4Modify' }, { message: '请稍后再试' })
  await scan(page, potatoes)
  await expect(page.getByText('请稍后再试')).toBeVisible()
  await open(page, {})
  await answer(page, leaving, '取消')
  await scan(page, potatoes)
  await expect(count).toHaveValue('42')
  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page.locator('.popup-page')).toHaveCount(0)
})

test('a notification that started the app opens its bill over home, however slowly the screens load', async ({
  page,
  practice,
}) => {
  const [first] = await openBills(page, practice)
  await page.goto('about:blank')
  await practice.delay({ path: '/login' }, 1000)
  await page.goto('/')
  await expect(page).toHaveURL(/#\/login$/)
  await page.route(/\.(js|vue|ts)\b/, async (route) => {
    await page.waitForTimeout(500)
    await route.fallback()
  })
  await open(page, { billType: 'stockInBill', billId: first })
  await type(figure(page), '7')

  await page.goBack()
  await answer(page, leaving)
  await expect(page).toHaveURL(/#\/main\/home$/)
})

test('a notification waits for a sign-in that has to be repeated', async ({ page, practice }) => {
  const [first] = await openBills(page, practice)
  await page.goto('about:blank')
  await page.route(/\/function\?/, (route) => route.abort(), { times: 1 })
  const rights = page.waitForRequest(/\/function\?/)
  await page.goto('/')
  await rights
  await open(page, { billType: 'stockInBill', billId: first })
  await expect(page).toHaveURL(`/#/stockInBillDetails?orderId=${first}`)
  await expect(button(page, '保存')).toBeVisible()
})

test('unsaved edits never show to the next user, even if his notification opens the same bill', async ({
  page,
  practice,
}) => {
  const [first] = await openBills(page, practice)
  await page.locator('article').first().click()
  const before = await figure(page).inputValue()
  await type(figure(page), '777')
  await practice.refuse({ verb: 'PUT', path: '/stockinbills/' }, { errorCode: '402' })
  await practice.refuse({ path: '/login' })
  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗?')
  await answer(page, '登录超时，请重新登录！')
  await page.getByPlaceholder('请输入账号').fill('kiosk')
  await page.getByPlaceholder('请输入密码').fill('123456')
  await practice.delay({ path: '/function' }, 2000)
  const rights = page.waitForRequest(/\/function\?/)
  await button(page, '登录').click()
  await rights
  await open(page, { billType: 'stockInBill', billId: first })
  await expect(figure(page)).toHaveValue(before)
})

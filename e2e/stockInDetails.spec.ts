import type { Page } from '@playwright/test'
import { act, answer, button, lineOf, pick, rowOf, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

type Sent = Record<string, Record<string, unknown>[] | null>
type Place = Record<'x' | 'middle', number>

const moneyOf = (page: Page, goods: string) => lineOf(page, goods).locator('input').first()
const amountOf = (page: Page, goods: string) => lineOf(page, goods).locator('input').nth(1)

/** Opens a bill. The newest comes first: an ordinary one, then one that was created from an order. */
async function openBill(page: Page, practice: Practice, place = 0, billMemoRequired = false): Promise<void> {
  await practice.settings({ rights: { 'shopStockInBill.billMemoRequired': billMemoRequired } })
  await signIn(page, practice)
  await page.goto('/#/stockInBill')
  await page.locator('article').nth(place).click()
  await expect(page.getByText('明细：3')).toBeVisible()
  await page.getByText('单据信息').click()
}

const saves = async (practice: Practice, m = 'modify') =>
  (await practice.requests({ verb: 'PUT', path: '/stockinbills/', m })).map(({ body }) => body as Sent)

test('shows the size of goods beside their amount, and all amounts in one column', async ({
  page,
  practice,
}) => {
  await openBill(page, practice)
  const size = lineOf(page, '土豆').getByText('20千克/袋')
  await expect(size).toBeVisible()
  // All at once, since the page may still be moving.
  const places = await size.or(lineOf(page, '土豆').locator('input')).evaluateAll((all) =>
    all.map((one) => {
      const { x, y, height } = one.getBoundingClientRect()
      return { x, middle: y + height / 2 }
    }),
  )
  const [money, beside, amount] = places as [Place, Place, Place]
  expect(amount.x).toBe(money.x)
  expect(Math.abs(amount.middle - beside.middle)).toBeLessThan(4)
})

test('asks in another colour before a deletion than before a save', async ({ page, practice }) => {
  await openBill(page, practice)
  const colours: string[] = []
  for (const action of ['保存', '删除']) {
    await button(page, action).last().click()
    await expect(page.getByText(`确定要${action}该单据吗?`)).toBeVisible()
    colours.push(await button(page, '确认').evaluate((element) => getComputedStyle(element).color))
    await button(page, '取消').click()
    await expect(page.locator('.van-dialog')).toBeHidden()
  }
  expect(new Set(colours).size).toBe(2)
})

test('shows the same amounts and totals on the screen, in the request and after reloading', async ({
  page,
  practice,
}) => {
  await openBill(page, practice)
  await type(amountOf(page, '上海青'), '12.5')
  await expect(moneyOf(page, '上海青')).toHaveValue('43.63')
  await lineOf(page, '上海青').getByLabel('编辑').click()
  await type(rowOf(page, '含税单价').locator('input'), '3.6')
  await expect(rowOf(page, '非税金额')).toContainText('41.25')
  await rowOf(page, '税率').click()
  await page.getByText('13%', { exact: true }).click()
  await expect(rowOf(page, '非税金额')).toContainText('39.88')
  await button(page, '保存').last().click()
  await type(moneyOf(page, '土豆'), '100')
  await lineOf(page, '西红柿').getByRole('button', { name: /千克/ }).click()
  await page.getByText('箱', { exact: true }).click()

  const shown = async () => ({
    sum: await page.getByText('非税金额：').textContent(),
    fields: await page
      .locator('.line-cell input')
      .evaluateAll((inputs) => inputs.map((input) => (input as HTMLInputElement).value)),
  })
  const before = await shown()
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(await shown()).toEqual(before)
  expect(before.fields.slice(0, 2)).toEqual(['45', '12.5'])

  const [save] = await saves(practice)
  expect(save).toMatchObject({ detailAdd: null, detailDel: null, details: [] })
  expect(save?.detailMdf).toMatchObject([
    {
      busUnitInAmount: 12.5,
      tax: 0.13,
      inMoney: 39.88,
      inMoneyWithTax: 45,
      additional: { notFreightMoney: 39.82, notFreightMoneyWithTax: 45 },
    },
    { busUnitInAmount: 40, inMoneyWithTax: 100, taxPrice: 2.5 },
    { busUnitInAmount: 2, unitDTO: { name: '箱' } },
  ])
})

test('loses and duplicates nothing if one of several requests fails', async ({ page, practice }) => {
  await openBill(page, practice)
  await type(amountOf(page, '土豆'), '7')

  // The save succeeds, and the operation after it is refused.
  await practice.refuse({ m: 'refreshAccounts' }, { message: '帐存正在计算' })
  await button(page, '刷新价格').click()
  await expect(page.getByText('帐存正在计算')).toBeVisible()
  await button(page, '确认').click()
  await expect(amountOf(page, '土豆')).toHaveValue('7')

  // A colleague's change must be seen before the audit.
  await practice.change({ resource: 'stockinbills', bill: { billMemo: '已核对' } })
  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '单据状态已改变，请核对后再操作')
  await page.getByText('单据信息').click()
  await expect(page.getByPlaceholder('请输入整单备注')).toHaveValue('已核对')
  await expect(page.getByText('明细：3')).toBeVisible()
})

test('asks for a required memo, and before an open bill is left', async ({ page, practice }) => {
  await openBill(page, practice, 0, true)
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('请填写备注!')).toBeVisible()
  expect(await saves(practice)).toHaveLength(0)

  await button(page, '返回').click()
  await expect(page.getByText('若已修改,请先保存单据')).toBeVisible()
  await button(page, '取消').click()
  await expect(page.getByText('若已修改,请先保存单据')).toBeHidden()

  // While an amount is being edited, the back key doesn't even ask.
  await amountOf(page, '上海青').focus()
  await page.goBack()
  await page.waitForTimeout(500)
  await expect(page.getByText('若已修改,请先保存单据')).toBeHidden()
  await expect(page).toHaveURL(/stockInBillDetails/)
})

test('updates the lines to the prices of another supplier, or clears them', async ({ page, practice }) => {
  await openBill(page, practice)
  await page.getByText('单据信息').click()
  async function choose(supplier: string): Promise<void> {
    await page.getByText('供货商', { exact: true }).click()
    await pick(page, supplier)
    await expect(page.getByText('修改供货商是否清空明细？')).toBeVisible()
  }
  await choose('海利水产行')
  await page.goBack()
  await expect(rowOf(page, '供货商')).toContainText('青禾蔬菜合作社')

  await choose('海利水产行')
  await button(page, '不清空').click()
  await expect(page.getByText('刷新价格成功')).toBeVisible()
  expect((await saves(practice))[0]).toMatchObject({ supplierDTO: { name: '海利水产行' }, detailDel: null })
  expect(await saves(practice, 'refreshAccounts')).toHaveLength(1)

  await choose('丰源粮油')
  await button(page, '清空').click()
  await expect(page.getByText('明细：0')).toBeVisible()
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('单据明细不能为空')).toBeVisible()
})

test('lets the user go back from a bill that loads slowly', async ({ page, practice }) => {
  await signIn(page, practice)
  await page.goto('/#/stockInBill')
  await expect(page.locator('article').first()).toBeVisible()
  await practice.delay({ verb: 'GET', path: '/stockinbills/' }, 30_000)
  await page.locator('article').first().click()
  await expect(page).toHaveURL(/orderId/)
  await expect(page.getByText('加载中...')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('加载中...')).toBeHidden()
  await button(page, '添加单据').click()
  await expect(page.getByText('单据信息')).toBeVisible()
})

test("doesn't change the amounts of a bill that another system has created", async ({ page, practice }) => {
  await signIn(page, practice)
  await page.goto('/#/stockInBill')
  await expect(page.locator('article').first()).toBeVisible()
  await practice.change({ resource: 'stockinbills', bill: { autoType: 10 } })
  await page.locator('article').first().click()
  await expect(lineOf(page, '上海青')).toBeVisible()
  await expect(lineOf(page, '上海青').locator('input')).toHaveCount(0)
})

test("a tax rate that the user may not change looks like the others, and can't be changed", async ({
  page,
  practice,
}) => {
  await practice.settings({ rights: { 'shopStockInBill.editTax': false } })
  await openBill(page, practice)
  await lineOf(page, '上海青').getByLabel('编辑').click()
  await expect(rowOf(page, '税率').locator('.van-icon-arrow')).toBeVisible()
  await rowOf(page, '税率').click()
  await button(page, '保存').last().click()
  await expect(rowOf(page, '税率')).toBeHidden()
})

test("offers to try again if the bill can't be loaded", async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '采购入库单').click()
  await expect(page.locator('article').first()).toBeVisible()
  await page.route(/stockinbills/, (route) => route.abort(), { times: 1 })
  await page.locator('article').first().click()
  await button(page, '确认').click()
  const retry = page.getByText('请求失败，点击重新加载')
  await retry.click()
  await expect(page.getByText('明细：3')).toBeVisible()
  await expect(retry).toHaveCount(0)
})

import type { Page } from '@playwright/test'
import { act, answer, amountOf, button, lineOf, pick, rowOf, scan, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

const row = (page: Page, goods: string) => page.locator('.picker-row', { hasText: goods })

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

/** Opens the newest bill of a list that hasn't been opened yet. */
async function openFirst(page: Page, list: string): Promise<void> {
  await page.goto('/#/main/home')
  await button(page, list).click()
  await page.locator('article').first().click()
  await expect(page.getByText('单据明细')).toBeVisible()
}

test('applies for goods of another store, which refuses at first and finally ships them', async ({
  page,
  practice,
  context,
  browser,
}) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '调拨申请单').click()
  await button(page, '添加单据').click()

  // The applying store is filled in, and the other side starts with its first warehouse.
  await expect(rowOf(page, '调入仓库')).toContainText('厨房库')
  await rowOf(page, '调出机构').click()
  await pick(page, '梧桐路店')
  await expect(page.getByText('调入机构与调出机构不能相同！')).toBeVisible()
  await rowOf(page, '调出机构').click()
  await pick(page, '河滨广场店')
  await expect(rowOf(page, '调出仓库')).toContainText('厨房库')

  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await row(page, '上海青').click()
  for (const key of ['3', '0']) await button(page, key).click()
  await button(page, '确定').click()

  // 30 kilograms are two baskets, for the same money.
  await expect(amountOf(page, '上海青')).toHaveValue('30')
  await lineOf(page, '上海青').getByText('千克').last().click()
  await page.getByText('筐', { exact: true }).click()
  await expect(amountOf(page, '上海青')).toHaveValue('2')
  await type(amountOf(page, '上海青'), '3')

  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/moveOrderDetails/)
  const sent = await practice.requests({ verb: 'POST', path: '/shopmoveapplybills' })
  const body = sent.at(-1)?.body as { detailAdd?: object[] }
  expect(Object.keys(body)).toEqual(expect.not.arrayContaining(['details', 'detailMdf', 'detailDel']))
  expect(body.detailAdd).toMatchObject([
    { busUnitAmount: 3, unitDTO: { name: '筐' }, inMoney: 144, inMoneyWithTax: 157.05, taxInMoney: 12.96 },
  ])
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await expect(button(page, '同意')).toBeHidden()

  const { cookies } = await context.storageState()
  const other = await (await browser.newContext({ storageState: { cookies, origins: [] } })).newPage()
  await signIn(other, practice, { account: 'store2' })
  await other.goto(page.url())
  await expect(lineOf(other, '上海青')).toBeVisible()
  await expect(lineOf(other, '上海青').locator('input')).toHaveCount(0)
  await succeed(other, '拒绝', '确定要拒绝调拨申请单吗?', '拒绝调拨操作成功')
  await expect(button(other, '反审')).toBeHidden()

  await page.reload()
  await succeed(page, '反审', '确定要反审该单据吗?', '反审成功')
  await type(amountOf(page, '上海青'), '1')
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')

  await other.reload()
  await expect(lineOf(other, '上海青')).toContainText('1筐')
  await succeed(other, '同意', '确定要同意调拨吗?确认后将自动生成调出单!', '同意调拨操作成功')
  await expect(button(other, '拒绝')).toBeHidden()

  // A scan by the other store replaces the amount, and the money follows.
  const fields = lineOf(other, '上海青').locator('input')
  await openFirst(other, '调拨出库单')
  await expect(fields.first()).toHaveValue('52.35')
  await button(other, '搜索品项').click()
  await button(other, '扫码').click()
  await scan(other, '6901001000000;2;PC0102;2026-01-07')
  await other.getByText('覆盖数量').click()
  await expect(fields.last()).toHaveValue('2')
  await button(other, '保存').last().click()
  await succeed(other, '审核', '确定要审核该单据吗?', '审核成功')
  await expect(lineOf(other, '上海青')).toContainText('104.7')
  await other.context().close()

  // The received bill equals the shipped one.
  await openFirst(page, '调拨入库单')
  await expect(lineOf(page, '上海青')).toContainText('2筐')
  await expect(lineOf(page, '上海青')).toContainText('104.7')
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
})

test('asks before choosing a warehouse clears the lines, even if it is the same one', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await button(page, '调拨申请单').click()
  await page.locator('article').first().click()
  await rowOf(page, '调入仓库').click()
  await pick(page, '厨房库')
  await answer(page, '更换调入仓库会清空品项,是否继续?', '取消')
  await expect(page.getByText('明细：1')).toBeVisible()

  await rowOf(page, '调出机构').click()
  await pick(page, '大学城店')
  await expect(page.getByText('明细：1')).toBeVisible()
  await rowOf(page, '调出机构').click()
  await pick(page, '北站店')
  await answer(page, '更换调出机构会清空品项,是否继续?')
  await expect(page.getByText('明细：0')).toBeVisible()
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('单据明细不能为空')).toBeVisible()
})

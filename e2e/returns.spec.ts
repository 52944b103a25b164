import type { Page } from '@playwright/test'
import { act, amountOf, answer, button, lineOf, pick, press, rowOf, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

const made = async (practice: Practice, resource: string) => {
  const sent = await practice.requests({ verb: 'POST', path: `/${resource}` })
  return sent.filter(({ path }) => path.endsWith(resource)).at(-1)?.body
}

test('sends goods of a direct delivery back to the supplier', async ({ page, practice }) => {
  test.slow()
  const rights = { 'shopDirectRtnBill.billType': true, 'distributionInBill.seewithtaxmoney': false }
  await practice.settings({ rights, systemParams: { storesAuditedAnew: true } })
  await signIn(page, practice)
  await button(page, '直送入库单').click()
  await page.locator('article', { hasText: '已审核' }).first().click()
  await button(page, '生成退货单').click()
  await expect(page.locator('.ticked-cell').first()).toContainText('含税金额：￥')
  await page.locator('.ticked-cell').first().click()
  await button(page, '导入品项').click()
  await answer(page, '确定要生成退货单吗?')

  await expect(page.getByText('新增直送退货单')).toBeVisible()
  await expect(page.getByText('明细：1')).toBeVisible()
  await rowOf(page, '单据类型').getByRole('button', { name: '清除' }).click()
  await act(page, '生成单据', '确定生成单据吗?')
  await expect(page.getByText('请选择单据类型')).toBeVisible()
  await rowOf(page, '单据类型').click()
  await pick(page, '日常')
  const goods = page.locator('.line-cell')
  await expect(goods).toBeHidden()
  await page.locator('.line-groups .van-collapse-item__title').click()
  await type(goods.locator('input').first(), '0')
  await expect(page.getByText('退货数量不能为0!')).toBeVisible()
  await type(goods.locator('input').first(), '1')

  await succeed(page, '生成单据', '确定生成单据吗?', '生成单据成功')
  const body = await made(practice, 'directrtnbills')
  expect(body).toMatchObject({
    fatherId: expect.any(String),
    detailAdd: [{ preDetailId: expect.any(String), busUnitOutAmount: 1, num: 0 }],
  })
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  // The server has given the audited return a new id, and no longer knows the old one.
  await page.reload()
  await succeed(page, '反审', '确定要反审该单据吗?', '反审成功')
  await button(page, '返回').click()
  await answer(page, /是否关闭页面/)
  await expect(page.getByRole('heading', { name: '直送退货单' })).toBeVisible()

  // The filter starts with the user's own store, whatever he has searched for before.
  await button(page, '搜索').click()
  await rowOf(page, '退货机构').click()
  await pick(page, '北站店')
  await button(page, '确定').click()
  await expect(page.locator('article')).toHaveCount(0)
  await button(page, '搜索').click()
  await expect(rowOf(page, '退货机构')).toContainText('梧桐路店')
})

test('the list of receipts shows the new state after the user audited a receipt and created a return from it', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await button(page, '直送入库单').click()
  const receipt = page.locator('article', { hasText: '青禾蔬菜合作社' })
  await expect(receipt).toContainText('未审核')
  await receipt.click()
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await press(page, '生成退货单')
  await page.locator('.ticked-cell').first().click()
  await button(page, '导入品项').click()
  await answer(page, '确定要生成退货单吗?')
  await succeed(page, '生成单据', '确定生成单据吗?', '生成单据成功')
  for (const title of ['直送退货单', '直送入库单']) {
    await page.goBack()
    await expect(page.getByRole('heading', { name: title, exact: true })).toBeVisible()
  }
  await expect(receipt).toContainText('已审核')
})

test('returns goods of a store to the centre on behalf of head office', async ({ page, practice }) => {
  await signIn(page, practice, { account: 'admin' })
  await page.goto('/#/createSendReturnOrder')
  await rowOf(page, '供货商').click()
  await expect(page.getByText('请选择退货机构！')).toBeVisible()
  await rowOf(page, '退货机构').click()
  await pick(page, '梧桐路店')
  await rowOf(page, '供货商').click()
  await pick(page, '青禾蔬菜合作社')
  await button(page, '导入单据').click()
  await page.locator('article', { hasText: 'RK00000001' }).click()
  await button(page, '全选').click()
  await button(page, '导入品项').click()
  await expect(page.getByText('明细：1')).toBeVisible()
})

test('returns goods that came through the centre, but none that never arrived', async ({
  page,
  practice,
}) => {
  test.slow()
  await signIn(page, practice)
  await page.goto('/#/createShopStraightRtnBill')
  await expect(page.getByText('明细：0')).toBeVisible()
  await act(page, '生成单据', '确定生成单据吗?')
  await expect(page.getByText('请选择配送中心！')).toBeVisible()
  await rowOf(page, '配送中心').click()
  await pick(page, '城东配送中心')
  await rowOf(page, '供货商').click()
  await page.locator('.paged-rows').getByText(/./).first().click()

  await button(page, '导入单据').click()
  await page.locator('article', { hasText: 'RK00000002' }).click()
  await button(page, '全选').click()
  await button(page, '导入品项').click()
  await expect(page.getByText('数量为0的品项不能导入！')).toBeVisible()
  await page.locator('.ticked-cell', { hasText: '上海青' }).click()
  await button(page, '导入品项').click()
  await expect(page.getByText('明细：4')).toBeVisible()
  await lineOf(page, '牛腩').getByRole('button', { name: '千克' }).click()
  await page.getByText('箱', { exact: true }).click()
  await expect(amountOf(page, '牛腩')).toHaveValue('1')

  await succeed(page, '生成单据', '确定生成单据吗?', '生成单据成功')
  expect(JSON.stringify(await made(practice, 'shopStraightRtn'))).not.toContain('more2101')
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await succeed(page, '反审', '确定要反审该单据吗?', '反审成功')
})

import type { Page, Response } from '@playwright/test'
import { act, amountOf, answer, button, lineOf, pick, rowOf, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

/** Imports all lines of a receipt. */
async function importFrom(page: Page, receipt: string): Promise<void> {
  await page.locator('article', { hasText: receipt }).click()
  await button(page, '全选').click()
  await button(page, '导入品项').click()
  await expect(page.getByText('选择导入单据')).toBeHidden()
}

/** Returns the last request that created or changed a return. */
async function lastSent(practice: Practice, verb: 'POST' | 'PUT') {
  const sent = await practice.requests({ verb, path: '/distributionRtn' })
  const last = sent.filter(({ path, query }) => !path.endsWith('/users/u1') || query.m).at(-1)
  return last as { path: string; body: Record<string, Record<string, unknown>[]> }
}

test('sends goods back to the centre, from one receipt and then from another', async ({ page, practice }) => {
  test.slow()
  await practice.settings({ systemParams: { sysUniformDistribution: 1, storesAuditedAnew: true } })
  await signIn(page, practice)
  await button(page, '统配退货单').click()
  await button(page, '添加单据').click()
  await act(page, '生成单据', '确定生成单据吗?')
  await expect(page.getByText('请选择配送中心！')).toBeVisible()
  await rowOf(page, '配送中心').click()
  await pick(page, '城东配送中心')

  await button(page, '导入单据').click()
  await importFrom(page, 'RK00000002')
  await expect(page.getByText('明细：5')).toBeVisible()
  await type(amountOf(page, '土豆'), '5')
  await expect(lineOf(page, '土豆')).toContainText('含税金额：￥13.1')
  // Returning a gift pays nothing, whatever the amount.
  await type(amountOf(page, '胡萝卜'), '1')
  await expect(lineOf(page, '胡萝卜')).toContainText('含税金额：￥0')
  // Another unit is the same goods for the same money.
  await lineOf(page, '牛腩').getByRole('button', { name: '千克' }).click()
  await page.getByText('箱', { exact: true }).click()
  await expect(amountOf(page, '牛腩')).toHaveValue('1')
  await expect(lineOf(page, '牛腩')).toContainText('含税金额：￥1482.4')

  // Imported lines are ticked at first, so that a wrong import can be removed at once. The ticks stay until
  // the user removes them.
  for (const end of ['保存', '返回']) {
    await button(page, '搜索品项').click()
    await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(5)
    await button(page, end).last().click()
    await expect(page.getByRole('checkbox')).toHaveCount(0)
  }
  await button(page, '搜索品项').click()
  await button(page, '全选').click()
  await page.locator('.ticked-cell', { hasText: '上海青' }).getByRole('checkbox').click()
  await button(page, '删除').last().click()
  await answer(page, '是否删除？')
  await button(page, '保存').last().click()
  await expect(page.getByText('明细：4')).toBeVisible()

  await succeed(page, '生成单据', '确定生成单据吗?', '生成单据成功')
  await expect(page).toHaveURL(/uniformDistributionRtnBillDetails/)
  const { body } = await lastSent(practice, 'POST')
  expect(body).toMatchObject({ fatherId: 'receipt2', rdcDTO: { id: 'c01' }, shopDTO: { id: 's01' } })
  const { detailAdd = [] } = body
  expect(body.details).toHaveLength(4)
  expect(detailAdd[0]).toMatchObject({ preDetailId: 'receipt2line1101', busUnitOutAmount: 5 })
  for (const line of detailAdd) {
    expect(line).not.toHaveProperty('inHouseDTO')
    expect(line).not.toHaveProperty('checked')
  }

  await lineOf(page, '土豆').getByRole('button', { name: '编辑' }).click()
  await rowOf(page, '退货原因').click()
  await pick(page, '数量有误')
  await button(page, '添加图片').click()
  await page.getByText('拍摄').click()
  await expect(page.locator('.photo-tiles img')).toHaveCount(1)
  await button(page, '保存').last().click()

  await button(page, '导入单据').click()
  await answer(page, '重新导入单据？会清空明细！')
  await importFrom(page, 'RK00000001')
  await expect(page.getByText('明细：1')).toBeVisible()
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  const audited = await lastSent(practice, 'PUT')
  expect(audited.body).toMatchObject({ fatherId: 'receipt1', detailMdf: null, details: [] })
  expect(audited.body.detailDel).toHaveLength(4)
  expect(audited.body.detailAdd).toHaveLength(1)

  // The server has given the audited bill a new id; later requests use it.
  await succeed(page, '反审', '确定要反审该单据吗?', '反审成功')
  await expect(page.getByText('明细：1')).toBeVisible()
  expect((await lastSent(practice, 'PUT')).path).not.toBe(audited.path)

  await succeed(page, '下发称重', '确定要下发称重吗?', '下发称重成功')
  await expect(lineOf(page, '生抽酱油').locator('input')).toHaveCount(0)
  await succeed(page, '取消称重', '确定要取消称重吗?', '取消称重成功')
})

test('returns the rest of all receipts, once', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '统配退货单').click()
  await button(page, '合批导入').click()
  await rowOf(page, '配送中心').click()
  await pick(page, '城东配送中心')
  await expect(page.getByText('明细：2')).toBeVisible()

  // The answer to the first search arrives last.
  const field = page.getByPlaceholder('请输入搜索关键词')
  const search = async (text: string) => {
    await field.fill(text)
    await field.press('Enter')
  }
  const asksFor = (text: string) => (response: Response) =>
    Boolean(response.request().postData()?.includes(`"keyword":"${text}"`))
  const late = page.waitForResponse(asksFor('三黄鸡'))
  await practice.delay({ m: 'getCombinedBatchImportList' }, 1500)
  await search('三黄鸡')
  await search('土豆')
  await late
  await expect(page.getByText('明细：1')).toBeVisible()
  await expect(amountOf(page, '土豆')).toBeVisible()
  await search('')
  await expect(page.getByText('明细：2')).toBeVisible()

  await type(amountOf(page, '土豆'), '13')
  await expect(page.getByText('*退货数量应小于等于批次库存数量！')).toBeVisible()
  await type(amountOf(page, '土豆'), '12')
  for (const goods of ['三黄鸡', '土豆'])
    await page.locator('.ticked-cell', { hasText: goods }).getByRole('checkbox').click()

  // The goods are listed anew for another warehouse, but not for the same date.
  await page.getByText('筛选条件').click()
  await rowOf(page, '起始日期').click()
  await button(page, '确认').last().click()
  await rowOf(page, '入库仓库').click()
  await page.locator('.paged-rows .van-cell').first().click()
  await page.locator('.van-dialog', { hasText: '更换筛选条件清空明细,是否继续?' }).getByText('取消').click()
  await expect(rowOf(page, '入库仓库')).toContainText('请选择')
  await expect(amountOf(page, '土豆')).toHaveValue('12')

  // The response is lost; a second attempt asks before it creates anything.
  await practice.break({ verb: 'PUT', m: 'batchImport' }, 'error')
  await button(page, '生成并审核').click()
  await answer(page, '是否批量生成并审核退货单?')
  await answer(page, '请求失败！')
  await button(page, '生成并审核').click()
  await answer(page, '是否批量生成并审核退货单?')
  await answer(page, /可能已经成功/)
  await expect(page.getByText('批量生成退货单成功')).toBeVisible()
  const sent = await practice.requests({ verb: 'PUT', path: '/distributionRtn' })
  // The lines are in the order in which they were ticked. Tax-free goods still have a price.
  expect(sent.at(-1)?.body).toMatchObject({
    isCheck: 1,
    details: [
      { busUnitOutAmount: 4.5, noTaxOutMoney: 89.1, outMoneyWithTax: 89.1 },
      { goodsDTO: { name: '土豆' }, busUnitOutAmount: 12 },
    ],
  })
})

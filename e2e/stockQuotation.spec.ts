import type { Page } from '@playwright/test'
import { act, answer, button, lineOf, pick, rowOf, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

/** Ticks entries of a lookup, and confirms. */
async function tick(page: Page, label: string, ...entries: string[]): Promise<void> {
  await rowOf(page, label).click()
  for (const entry of entries) await pick(page, entry)
  await button(page, '确定').last().click()
  await expect(rowOf(page, label)).toContainText(String(entries.length))
}

/** Chooses a day in the given year, or the date picker's default. */
async function chooseDay(page: Page, label: string, year?: number): Promise<void> {
  await rowOf(page, label).click()
  if (year) await page.getByText(`${year}年`).click()
  await button(page, '确认').last().click()
}

const price = (page: Page, goods: string, place: number) => lineOf(page, goods).locator('input').nth(place)

test('requests quotes for the goods of a requisition, and for further goods', async ({ page, practice }) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '采购报价单').click()
  await expect(page.locator('article')).toContainText('秋季蔬菜报价')
  await button(page, '添加单据').click()

  await button(page, '添加品项').click()
  await expect(page.getByText('请先选择买方!')).toBeVisible()
  await tick(page, '买方', '梧桐路店')
  await tick(page, '卖方', '青禾蔬菜合作社', '永顺鲜肉批发')
  await page.getByPlaceholder('请输入名称').fill('冬季报价')
  const nextYear = new Date().getFullYear() + 1
  await chooseDay(page, '开始日期', nextYear)
  await chooseDay(page, '结束日期')
  await expect(rowOf(page, '结束日期')).toContainText(String(nextYear))

  await button(page, '添加品项').click()
  await page.locator('.picker-row', { hasText: '西红柿' }).click()
  await button(page, '确定').click()
  await expect(lineOf(page, '西红柿')).toBeVisible()

  // The old lines stay until the new import is confirmed.
  await button(page, '导入单据').click()
  await answer(page, '重新导入单据？会清空明细！')
  await page.locator('.import-page article').first().click()
  await expect(page.getByText('申请数量：').first()).toBeVisible()
  await page.goBack()
  await expect(page.getByText('申请数量：')).toHaveCount(0)
  await page.goBack()
  await expect(page.locator('.import-page')).toHaveCount(0)
  await expect(lineOf(page, '西红柿')).toBeVisible()
  await button(page, '导入单据').click()
  await answer(page, '重新导入单据？会清空明细！')
  await page.locator('.import-page article').first().click()
  await button(page, '全选').click()
  await button(page, '导入品项').click()
  await expect(page.getByText('明细：3')).toBeVisible()
  await expect(lineOf(page, '西红柿')).toHaveCount(0)
  await type(price(page, '土豆', 1), '11.3')

  await act(page, '生成单据', '确定生成单据吗?')
  await expect(page).toHaveURL(/stockQuotationDetails/)
  const [created] = (await practice.requests({ verb: 'POST', path: '/stockquotationbills' })).slice(-1)
  expect(created?.body).toMatchObject({
    ...{ details: [], autoType: 2, buyerNum: 1, sellerNum: 2, quotationName: '冬季报价' },
    // The lines are ordered by warehouse, as they were shown for the import.
    detailAdd: [
      { priceWithTax: 11.3, preDetailId: expect.any(String), billId: '' },
      { goodsDTO: { name: '土豆' } },
      { goodsDTO: { name: '三黄鸡' } },
    ],
  })

  await button(page, '添加品项').click()
  await expect(page.locator('.picker-row', { hasText: '土豆' })).toHaveCount(0)
  await page.locator('.picker-row', { hasText: '西红柿' }).click()
  await button(page, '确定').click()
  await type(price(page, '西红柿', 0), '2')

  // The user sends the quotation despite the server's warning about a supplier.
  await practice.refuse({ m: 'sendEDIcheckSup' }, { message: '供货商未开通EDI！' })
  await act(page, '发送至EDI', '确定发送至EDI吗')
  await button(page, '确认').last().click()
  await answer(page, '供货商未开通EDI！是否继续发送?')
  await expect(page.getByText('发送成功')).toBeVisible()
  await expect(page.getByText('明细：4')).toBeVisible()
  await expect(page.locator('.line-cell input')).toHaveCount(0)
  await expect(button(page, '保存')).toHaveCount(0)
  const [saved] = (await practice.requests({ path: '/stockquotationbills', m: 'modify' })).slice(-1)
  expect(saved?.body).toMatchObject({ detailAdd: [{ price: 2, bidPriceWithTax: 0 }], detailMdf: null })

  const name = rowOf(page, '名称').locator('input')
  await page.getByText('单据信息').click()
  await name.fill('冬季蔬菜报价')
  await act(page, '审核', '确定要审核该单据吗?')
  await expect(page.getByText('审核成功')).toBeVisible()
  await expect(name).toBeDisabled()
  await expect(name).toHaveValue('冬季蔬菜报价')
})

test('goes through approval, and a refused quotation gets new prices', async ({ page, practice }) => {
  await practice.settings({ rights: { 'stockQuotation.SysEnableStockQuotationApproval': true } })
  await signIn(page, practice)
  await button(page, '采购报价单').click()
  await expect(page.locator('article')).toHaveCount(1)
  const businessTypeDTO = { id: 'b3', name: '大宗采购' }
  await practice.change({ resource: 'stockquotationbills', bill: { progress: '0', businessTypeDTO } })
  await page.locator('article').click()

  await expect(page.getByText('未提交')).toBeVisible()
  await act(page, '提交审批', '确定要提交单据?')
  await expect(page.getByText('提交审批成功')).toBeVisible()
  await act(page, '审批拒绝', '确定要审批拒绝单据?')
  await page.getByPlaceholder('请输入拒绝理由').fill('太贵')
  await button(page, '确定').last().click()
  await expect(page.getByText('审批拒绝成功')).toBeVisible()

  await type(price(page, '胡萝卜', 0), '3')
  await act(page, '提交审批', '确定要提交单据?')
  await expect(page.locator('.header-card .state')).toHaveText(['审批中', '待处理', '未审核'])
  await act(page, '审批通过', '确定要审批通过单据?')
  await expect(page.getByText('已完成')).toBeVisible()
  await act(page, '审核', '确定要审核该单据吗?')
  await expect(page.getByText('审核成功')).toBeVisible()
  await act(page, '复审', '确定要复审该单据吗?')
  await expect(page.getByText('复审成功')).toBeVisible()
  await expect(button(page, '反审')).toHaveCount(0)
  await expect(button(page, '取消复审')).toBeVisible()
})

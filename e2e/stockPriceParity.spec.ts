import { act, answer, button, closeAlert, lineOf, pick, rowOf, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

test("compares suppliers' quotes, and takes the chosen prices through approval to the suppliers", async ({
  page,
  practice,
}) => {
  test.slow()
  await practice.settings({
    systemParams: { sysEnableStockPriceParityApproval: 1, sysStockPriceParitySendEDI: 1 },
  })
  await signIn(page, practice)
  await button(page, '采购比价单').click()
  await button(page, '添加单据').click()
  await page.getByPlaceholder('请输入名称').fill('冬季比价')
  await rowOf(page, '单据类型').click()
  await pick(page, '大宗采购')

  // Creating a comparison without lines first asks for a quotation.
  await act(page, '生成单据', '确定生成单据吗?')
  await expect(page.locator('.import-page article')).toContainText('部分报价')
  await page.locator('.import-page article').click()
  await answer(page, '确定要导入该报价单吗?')
  await expect(lineOf(page, '土豆')).toContainText('永顺鲜肉批发')
  await expect(lineOf(page, '土豆').locator('input')).toHaveValue('2.3')
  await expect(lineOf(page, '西红柿').locator('input')).toHaveValue('0')

  await lineOf(page, '土豆').getByText('查看供货商明细>').click()
  await expect(page.locator('.quotes-page tbody tr')).toHaveText([
    /青禾蔬菜合作社\s*2.48\s*13%\s*2.8/,
    /永顺鲜肉批发\s*2.3\s*13%\s*2.6/,
  ])
  await page.goBack()

  // The supplier with the lowest total must have quoted all goods; choosing one without
  // a quote changes nothing.
  await button(page, '搜索品项').click()
  await button(page, '全选').click()
  await button(page, '置为汇总最低价').click()
  await answer(page, /^永顺鲜肉批发未提供1102.+报价，无法比价$/)
  await button(page, '批量设置').click()
  await pick(page, '青禾蔬菜合作社')
  await expect(lineOf(page, '土豆').last()).toContainText('青禾蔬菜合作社')
  await button(page, '保存').last().click()
  await expect(page.locator('.popup-page')).toHaveCount(0)
  await lineOf(page, '土豆').getByText('青禾蔬菜合作社').click()
  await pick(page, '海利水产行')
  await closeAlert(page, '海利水产行未提供1101土豆报价，无法比价')
  await expect(lineOf(page, '土豆')).toContainText('青禾蔬菜合作社')
  await type(lineOf(page, '土豆').locator('input'), '2')

  await act(page, '生成单据', '确定生成单据吗?')
  await expect(page).toHaveURL(/stockPriceParityDetails/)
  const [created] = (await practice.requests({ verb: 'POST', path: '/stockPriceParity' })).slice(-1)
  const settled = { supplier: { id: 'p1' }, noTaxPrice: 2, price: 2.26, taxes: 0.13, minPrice: 2.6 }
  expect(created?.body).toMatchObject({
    progress: -1,
    details: [settled, {}, {}],
    detailAdd: [settled, {}, {}],
  })
  expect(JSON.stringify((created?.body as { detailAdd: object }).detailAdd)).not.toContain('"seller"')

  await expect(page.getByText('未提交')).toBeVisible()
  await expect(lineOf(page, '土豆').locator('input')).toHaveValue('2')
  await button(page, '搜索品项').click()
  await page.locator('.ticked-cell', { hasText: '土豆' }).getByRole('checkbox').click()
  await button(page, '置为最低价').click()
  await button(page, '保存').last().click()
  await expect(page.locator('.popup-page')).toHaveCount(0)
  await expect(lineOf(page, '土豆')).toContainText('永顺鲜肉批发')

  for (const [name, question, success] of [
    ['提交审批', '确定要提交单据?', '提交审批成功'],
    ['审批通过', '确定要审批通过单据?', '审批通过成功'],
    ['审核', '确定要审核该单据吗?', '审核成功'],
    ['发送EDI', '确定要发送到EDI吗?', '已发送'],
  ] as const) {
    await act(page, name, question)
    await expect(page.getByText(success)).toBeVisible()
  }
  await expect(lineOf(page, '土豆')).toContainText('永顺鲜肉批发')
  await expect(lineOf(page, '土豆')).toContainText('2.3')
  await expect(button(page, '反审')).toHaveCount(0)
  await expect(button(page, '复审')).toBeVisible()
})

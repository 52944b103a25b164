import type { Page } from '@playwright/test'
import { act, amountOf, answer, button, lineOf, pick, rowOf } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

const bills = { path: '/distributionOutBills/' }

async function openPair(page: Page, out: string, into: string): Promise<void> {
  await button(page, '添加品项').click()
  await button(page, '添加发货仓库').click()
  await pick(page, out)
  await button(page, '添加收货仓库').click()
  await pick(page, into)
  await expect(page.locator('.picker-row').first()).toBeVisible()
}

async function pickAmount(page: Page, name: string, digits: string): Promise<void> {
  await page.locator('.picker-row', { hasText: name }).first().click()
  for (const digit of digits) await button(page, digit).click()
}

async function confirmPicked(page: Page): Promise<void> {
  await button(page, '确定').click()
  await expect(page.locator('.picker-row').first()).toBeHidden()
}

test('ships goods from two warehouses, and audits them over the warning', async ({ page, practice }) => {
  test.slow()
  await practice.settings({
    systemParams: { sysPointSize: 3 },
    rights: { 'distributionOutBill.sysMultiOutHouseForTPC': true },
  })
  await signIn(page, practice, { account: 'center' })
  await button(page, '统配出库单').click()
  await button(page, '添加单据').click()
  await expect(rowOf(page, '配送中心')).toContainText('城东配送中心')
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page.getByText('请先选择门店!')).toBeVisible()
  await rowOf(page, '门店').click()
  await pick(page, '梧桐路店')

  await openPair(page, '蔬菜库', '厨房库')
  await pickAmount(page, '上海青', '1.235')
  await confirmPicked(page)
  await expect(lineOf(page, '上海青')).toContainText('含税金额：￥4.76')

  await openPair(page, '冻品库', '冷冻库')
  await page.getByPlaceholder('请输入搜索关键词').last().fill('大米')
  await page.keyboard.press('Enter')
  await expect(page.locator('.picker-row')).toHaveCount(1)
  await pickAmount(page, '东北大米', '750')
  await confirmPicked(page)
  await expect(page.getByText('出库仓库：冻品库 入库仓库：冷冻库')).toBeVisible()

  // 750 kilograms are 30 bags, for the same money.
  await lineOf(page, '东北大米').getByText('千克').last().click()
  await page.getByText('袋', { exact: true }).click()
  await expect(amountOf(page, '东北大米')).toHaveValue('30')

  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/uniformDistributionOutDetails/)
  const [made] = (await practice.requests({ verb: 'POST', path: '/distributionOutBills' })).slice(-1)
  const rice = {
    sendTaxes: 0.065,
    price: 142.96,
    taxPrice: 152.25,
    sendMoney: 4288.73,
    sendMoneyWithTax: 4567.5,
  }
  const lines = [
    { busUnitOutAmount: 1.235, price: 3.52, taxPrice: 3.84, sendMoney: 4.36, sendMoneyWithTax: 4.76 },
    { busUnitOutAmount: 30, unitDTO: { name: '袋' }, ...rice, costPrice: 130, outMoney: 3900 },
  ]
  expect(made?.body).toMatchObject({ details: [], detailAdd: lines, houseDTO: { name: '蔬菜库' } })

  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '东北大米库存不足，继续审核吗？', '取消')
  await expect(button(page, '反审')).toBeHidden()
  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '东北大米库存不足，继续审核吗？')
  await expect(page.getByText('审核成功')).toBeVisible()
  await expect(button(page, '反审')).toBeVisible()
  const audits = await practice.requests({ ...bills, m: 'editAndCheck' })
  expect(audits.map(({ body }) => (body as { otherCheck: number }).otherCheck)).toEqual([1, 1, 0])
})

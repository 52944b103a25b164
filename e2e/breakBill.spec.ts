import type { Page } from '@playwright/test'
import { act, amountOf, answer, button, lineOf, pick, rowOf, scan, swipeAway, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

/** Types an amount in a picker, and confirms. */
async function pickAmount(page: Page, name: string, digits: string): Promise<void> {
  await page.locator('.picker-row', { hasText: name }).first().click()
  for (const digit of digits) await button(page, digit).click()
  await button(page, '确定').click()
  await expect(page.locator('.picker-row').first()).toBeHidden()
}

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

test('reports goods, products and dishes as lost, and has that approved', async ({ page, practice }) => {
  test.slow()
  await practice.settings({ rights: { 'breakBill.sysEnableApproval': true } })
  await signIn(page, practice)
  await button(page, '报损单').click()
  await button(page, '添加单据').click()
  await rowOf(page, '单据类型').click()
  await pick(page, '大宗采购')

  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await pickAmount(page, '上海青', '30')

  // 30 kilograms are two baskets, for the same money.
  await lineOf(page, '上海青').getByText('千克').last().click()
  await page.getByText('筐', { exact: true }).click()
  await expect(amountOf(page, '上海青')).toHaveValue('2')
  await expect(lineOf(page, '上海青')).toContainText('非税金额：￥96')
  await type(amountOf(page, '上海青'), '3')

  await button(page, '按BOM报损').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  // Picked goods stay after a refusal.
  await practice.refuse({ m: 'breakBillBom' }, { message: '服务器忙' })
  await page.locator('.picker-row', { hasText: '大白菜' }).click()
  await button(page, '2').click()
  await button(page, '确定').click()
  await answer(page, '服务器忙')
  await button(page, '确定').click()
  await expect(amountOf(page, '西红柿')).toHaveValue('1')
  const [sent] = await practice.requests({ m: 'breakBillBom' })
  expect(sent?.body).toMatchObject({ details: [{ goodsUUid: expect.any(String) }] })

  await button(page, '按菜品报损').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await pick(page, '梧桐路堂食')
  await practice.refuse({ m: 'breakBillFood' }, { message: '服务器忙' })
  await page.locator('.picker-row', { hasText: '宫保鸡丁' }).first().click()
  await button(page, '4').click()
  await button(page, '确定').click()
  await answer(page, '服务器忙')
  await button(page, '确定').click()
  await expect(amountOf(page, '西红柿')).toHaveValue('3')
  await expect(page.getByText('非税金额：192')).toBeVisible()

  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/breakBillDetails/)
  const [made] = await practice.requests({ verb: 'POST', path: '/breakBills' }).then((sent) => sent.slice(-1))
  expect(made?.body).toMatchObject({
    details: [],
    detailAdd: [
      { busUnitOutAmount: 3, unitDTO: { name: '筐' }, outMoney: 144, outMoneyWithTax: 157.05 },
      { busUnitOutAmount: 3, outMoney: 16.8 },
      { busUnitOutAmount: 1.2, outMoney: 31.2 },
    ],
    billBom: [{ bomAmount: 2 }],
    billFood: [{ foodAmount: 4 }],
  })

  await lineOf(page, '西红柿').getByRole('button', { name: '编辑' }).click()
  await rowOf(page, '报损原因').click()
  await pick(page, '数量有误')
  await button(page, '添加图片').click()
  await page.getByText('拍摄').click()
  await expect(page.locator('.photo-tiles img')).toHaveCount(1)
  await button(page, '保存').last().click()

  await succeed(page, '提交审批', '确定要提交单据?', '提交审批成功')
  await expect(lineOf(page, '西红柿').locator('input')).toHaveCount(0)
  await act(page, '审批拒绝', '确定要审批拒绝单据?')
  await button(page, '确定').click()
  await expect(page.getByText('审批拒绝成功')).toBeVisible()
  await succeed(page, '提交审批', '确定要提交单据?', '提交审批成功')
  await succeed(page, '审批通过', '确定要审批通过单据?', '审批通过成功')
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await expect(button(page, '反审')).toBeVisible()

  await expect(page.getByText('非税金额：192')).toBeVisible()
  await lineOf(page, '西红柿').getByRole('button', { name: '查看' }).click()
  await expect(rowOf(page, '报损原因')).toContainText('数量有误')
  await expect(page.locator('.photo-tiles img')).toHaveCount(1)
})

test('reports removed goods again if a lost product contains them', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '报损单').click()
  await page.locator('article').first().click()
  await expect(amountOf(page, '西红柿')).toHaveValue('2')
  await swipeAway(page, '西红柿')
  await button(page, '按BOM报损').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await pickAmount(page, '大白菜', '2')
  await expect(amountOf(page, '西红柿')).toHaveValue('1')
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  const [bill] = (await practice.held('breakBills')).bills.slice(-1)
  const tomatoes = bill?.details.filter(({ goodsDTO }) => (goodsDTO as { name: string }).name === '西红柿')
  expect(tomatoes).toMatchObject([{ busUnitOutAmount: 1 }])
})

test('scans lost goods into the only warehouse, and clears the lines when the organisation changes', async ({
  page,
  practice,
}) => {
  test.slow()
  await signIn(page, practice, { account: 'admin' })
  await page.goto('/#/createBreakBill')
  await button(page, '添加品项').click()
  await expect(page.getByText('请先选择出库机构!')).toBeVisible()
  await rowOf(page, '出库机构').click()
  await pick(page, '市集摊位')
  await button(page, '添加品项').click()
  await expect(page.getByText('该机构没有仓库，不能新增!')).toBeVisible()

  await rowOf(page, '出库机构').click()
  await pick(page, '地铁口外卖点')
  await button(page, '添加品项').click()
  await expect(page.locator('.picker-row').first()).toBeVisible()
  const label = (code: string, amount: number, batch: string) => `690${code}000000${amount}${batch}20260105`
  await scan(page, label('1001', 5, '0107'))
  await expect(page.getByText('扫码添加品项成功！')).toBeVisible()
  await scan(page, label('1001', 3, '0107'))
  await page.getByText('累加数量').click()
  await scan(page, label('1001', 2, '0102'))
  await expect(page.getByText('不能重复添加品项！')).toBeVisible()
  await button(page, '确定').click()
  await expect(amountOf(page, '上海青')).toHaveValue('8')
  await expect(page.getByText('非税金额：25.6')).toBeVisible()

  await button(page, '按BOM报损').click()
  await button(page, '添加仓库').click()
  await pick(page, '外卖点冰柜')
  await pickAmount(page, '大白菜', '2')
  await expect(page.getByText('明细：3')).toBeVisible()

  await button(page, '搜索品项').click()
  await page.getByPlaceholder('请输入搜索关键词').fill('shq')
  await expect(page.locator('.popup-page .line-cell')).toHaveCount(1)
  await type(page.locator('.popup-page .line-cell input').first(), '2')
  await button(page, '保存').click()
  await expect(amountOf(page, '上海青')).toHaveValue('2')
  await expect(lineOf(page, '上海青')).toContainText('非税金额：￥6.4')

  await rowOf(page, '出库机构').click()
  await pick(page, '北站店')
  await answer(page, '更换出库机构清空明细,是否继续?')
  await expect(page.getByText('明细：0')).toBeVisible()
  await button(page, '查看菜品').click()
  await expect(page.getByText('没有已导入的菜品数据！')).toBeVisible()
  await button(page, '查看BOM').click()
  await expect(page.getByText('大白菜（标准）')).toBeVisible()
})

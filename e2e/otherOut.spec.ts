import type { Page } from '@playwright/test'
import { act, amountOf, answer, button, lineOf, pick, rowOf, scan, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

const label = (code: string, amount: number, batch: string) => `690${code}000000${amount}${batch}20260105`

const counted = (page: Page, goods: string) => page.locator('.counted', { hasText: goods })

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

test('issues goods by hand, by code and by counting, and audits them twice', async ({ page, practice }) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '其他出库单').click()
  await button(page, '添加单据').click()
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await page.locator('.picker-row', { hasText: '上海青' }).click()
  await button(page, '4').click()

  // The server asks about two batches: the first is reported as lost, the second is added to the bill.
  await scan(page, label('1002', 3, '0100'))
  await answer(page, '该批次已过保质期,是否报损?')
  await expect(page.getByText('报损成功！')).toBeVisible()
  await scan(page, label('1101', 5, '0101'))
  await answer(page, '该批次不是最早入库的批次,是否继续?')
  await expect(page.getByText('扫码添加品项成功！')).toBeVisible()
  await button(page, '确定').click()
  await expect(page.getByText('明细：2')).toBeVisible()

  // A new unit corrects a wrong one: the amount stays, and costs what that unit costs.
  await lineOf(page, '上海青').getByText('千克').last().click()
  await page.getByText('筐', { exact: true }).click()
  await expect(amountOf(page, '上海青')).toHaveValue('4')
  await expect(lineOf(page, '上海青')).toContainText('含税金额：￥192')

  // Counts in two warehouses; changing the warehouse saves, which creates the bill.
  await button(page, '红外扫码').click()
  await scan(page, '6901101000000')
  await scan(page, '6901101000000')
  await expect(counted(page, '土豆').locator('input').first()).toHaveValue('2')
  await button(page, '切换').click()
  await answer(page, '是否保存?')
  await pick(page, '冷冻库')
  await scan(page, '6902001000000')
  await expect(counted(page, '猪五花肉').locator('input').first()).toHaveValue('1')
  await practice.refuse({ verb: 'PUT', path: '/otherOutBills' }, { message: '服务器忙' })
  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await answer(page, '服务器忙')

  await succeed(page, '生成单据', '确定生成单据吗?', '生成单据成功')
  await expect(page).toHaveURL(/otherOutDetails/)
  const made = await practice.requests({ verb: 'POST', path: '/otherOutBills' })
  expect(made.filter(({ path }) => !path.includes('/users/'))).toHaveLength(1)
  await expect(amountOf(page, '土豆')).toHaveValue('2')
  await expect(amountOf(page, '猪五花肉')).toHaveValue('1')
  await expect(lineOf(page, '猪五花肉')).toContainText('含税金额：￥26')

  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await succeed(page, '复审', '确定要复审该单据吗?', '复审成功')
  await expect(button(page, '反审')).toBeHidden()
  await succeed(page, '取消复审', '确定要取消复审该单据吗?', '取消复审成功')
})

test("sends goods to the scale, and doesn't change weighed amounts", async ({ page, practice }) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '其他出库单').click()
  await page.locator('article').first().click()
  await expect(lineOf(page, '猪五花肉').locator('input')).toHaveCount(0)

  // A code finds the line with its goods, unit and batch in one warehouse.
  await button(page, '搜索品项').click()
  const popup = page.locator('.popup-page')
  await popup.getByRole('button', { name: '扫码', exact: true }).first().click()
  await expect(page.getByText('当前出库仓库：厨房库')).toBeVisible()
  await scan(page, label('1101', 5, '0107'))
  await page.getByText('累加数量').click()
  await expect(popup.locator('.line-cell', { hasText: '土豆' }).locator('input').first()).toHaveValue('8')
  await popup.getByRole('button', { name: '扫码', exact: true }).last().click()
  await scan(page, label('1101', 5, '0107'))
  await expect(page.getByText('当前仓库无此品项！')).toBeVisible()
  await button(page, '保存').last().click()

  await lineOf(page, '土豆').getByRole('button', { name: '编辑' }).click()
  await rowOf(page, '原因').click()
  await pick(page, '数量有误')
  await button(page, '保存').last().click()
  await type(amountOf(page, '土豆'), '6')

  await succeed(page, '下发称重', '确定要下发称重吗?', '下发称重成功')
  await expect(page.getByText('待称重')).toBeVisible()
  await expect(lineOf(page, '土豆').locator('input')).toHaveCount(0)
  await succeed(page, '取消称重', '确定要取消称重吗?', '取消称重成功')
  await expect(amountOf(page, '土豆')).toHaveValue('6')
  await expect(lineOf(page, '土豆')).toContainText('含税金额：￥14.4')
})

test("demands no second amount while goods are counted, since it can't be typed there", async ({
  page,
  practice,
}) => {
  await practice.settings({ systemParams: { sysOpenAssistUnitAmount: true, sysAssistAmountMustFill: true } })
  await practice.change({
    resource: 'otherOutBills',
    line: { additional: { assistUnit: '袋', assistUnitAmount: 0 } },
  })
  await signIn(page, practice)
  await button(page, '其他出库单').click()
  await page.locator('article').first().click()
  await button(page, '红外扫码').click()
  const count = page.locator('.counted input').first()
  await type(count, '3')
  await page.waitForTimeout(300)
  expect(await page.getByText('辅助数量必须大于0').isVisible()).toBe(false)
  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
})

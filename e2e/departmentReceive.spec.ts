import type { Page } from '@playwright/test'
import { act, answer, amountOf, button, lineOf, pick, rowOf, scan, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

const pickerRow = (page: Page, goods: string) => page.locator('.picker-row', { hasText: goods })

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

test('issues goods to a department by hand, by BOM and by scanner', async ({ page, practice }) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '部门领用单').click()
  await button(page, '添加单据').click()

  // The user's own organisation has several departments.
  await expect(rowOf(page, '业务人')).toContainText('王芳')
  await button(page, '添加品项').click()
  await expect(page.getByText('请先选择部门!')).toBeVisible()
  await rowOf(page, '部门').click()
  await pick(page, '热菜部')

  await button(page, '添加品项').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await pickerRow(page, '西红柿').click()
  await button(page, '3').click()
  await button(page, '确定').click()
  await expect(amountOf(page, '西红柿')).toHaveValue('3')

  // A new unit corrects a wrong one: three kilograms become three boxes, and cost what boxes cost.
  await lineOf(page, '西红柿').getByText('千克').last().click()
  await page.getByText('箱', { exact: true }).click()
  await expect(amountOf(page, '西红柿')).toHaveValue('3')
  await expect(lineOf(page, '西红柿')).toContainText('非税金额：￥168')

  // Ten portions take 5 kilograms more: the line keeps its unit, and the money follows.
  await button(page, '选择BOM').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await pickerRow(page, '大白菜').click()
  for (const key of ['1', '0']) await button(page, key).click()
  await button(page, '确定').click()
  await expect(amountOf(page, '西红柿')).toHaveValue('3.5')
  await expect(lineOf(page, '西红柿')).toContainText('非税金额：￥196')
  await expect(amountOf(page, '猪五花肉')).toHaveValue('2')

  // Changing to the next warehouse saves the first one, which creates the bill.
  await button(page, '红外扫码').click()
  for (let count = 0; count < 2; count++) await scan(page, '6901001000000')
  await expect(page.locator('.counted input').first()).toHaveValue('2')
  await button(page, '切换').click()
  await answer(page, '是否保存?')
  await pick(page, '冷冻库')
  await scan(page, '6902102000000')
  await expect(page.locator('.counted')).toHaveCount(1)

  // A refused save loses nothing and creates no second bill.
  await practice.refuse({ m: 'modify' }, { message: '服务器繁忙' })
  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await button(page, '确认').last().click()
  await expect(amountOf(page, '冻鸡腿')).toHaveValue('1')
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/departmentReceiveDetails/)
  await expect(page.getByText('明细：4')).toBeVisible()
  const posted = await practice.requests({ verb: 'POST', path: '/departmentReceive' })
  expect(posted.filter(({ body }) => 'detailAdd' in (body as object))).toMatchObject([
    { body: { detailMdf: null, detailDel: null, details: [], billBom: [{ bomAmount: 10 }] } },
  ])

  await button(page, '查看BOM').click()
  await expect(page.locator('.line-cell', { hasText: '大白菜（标准）' })).toContainText('10 千克')
})

test('takes a bill through weighing, approval, audit and re-check', async ({ page, practice }) => {
  await practice.settings({ rights: { 'departmentReceiveBill.sysEnableApproval': true } })
  await signIn(page, practice)
  await button(page, '部门领用单').click()
  await practice.change({
    resource: 'departmentReceive',
    bill: { progress: '0', businessTypeDTO: { id: 'b3', name: '大宗采购' } },
  })
  await page.locator('article').first().click()

  await type(amountOf(page, '上海青'), '8')
  await succeed(page, '下发称重', '确定要下发称重吗?', '下发称重成功')
  await expect(lineOf(page, '上海青').locator('input')).toHaveCount(0)
  await succeed(page, '取消称重', '确定要取消称重吗?', '取消称重成功')
  await expect(amountOf(page, '上海青')).toHaveValue('8')

  await succeed(page, '提交审批', '确定要提交单据?', '提交审批成功')
  await act(page, '审批拒绝', '确定要审批拒绝单据?')
  await page.getByPlaceholder('请输入拒绝理由').fill('数量有误')
  await button(page, '确定').last().click()
  await expect(page.getByText('审批拒绝成功')).toBeVisible()

  // After a refused approval, amounts can be edited, but the other fields of a line only viewed.
  await type(amountOf(page, '上海青'), '4')
  await lineOf(page, '上海青').getByRole('button', { name: '编辑' }).click()
  await expect(page.getByPlaceholder('请输入备注')).toHaveCount(0)
  await button(page, '确定').last().click()

  await succeed(page, '提交审批', '确定要提交单据?', '提交审批成功')
  await act(page, '审批通过', '确定要审批通过单据?')
  await button(page, '确认').last().click()
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await succeed(page, '复审', '确定要复审该单据吗?', '复审成功')
  await expect(button(page, '反审')).toBeHidden()
  await expect(lineOf(page, '上海青')).toContainText('非税金额：￥12.8')
})

test('leaves removed goods out when other products are chosen', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '部门领用单').click()
  await page.locator('article').first().click()
  await rowOf(page, '部门').click()
  await pick(page, '热菜部')
  await answer(page, '更换部门清空明细,是否继续?')
  await expect(page.getByText('明细：0')).toBeVisible()

  await button(page, '选择BOM').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await pickerRow(page, '大白菜').click()
  await button(page, '2').click()
  await button(page, '确定').click()
  await expect(page.getByText('明细：2')).toBeVisible()
  await expect(amountOf(page, '西红柿')).toHaveValue('1')
})

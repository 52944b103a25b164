import type { Page } from '@playwright/test'
import { act, amountOf, button, lineOf, rowOf, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const cards = (page: Page) => page.locator('article')

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

async function sentLines(practice: Practice, m: string) {
  const sent = await practice.requests({ path: '/directOrder/', m })
  return (sent.at(-1)?.body as { detailMdf: object[] | null }).detailMdf
}

test('corrects an order, audits it, sends it to the supplier and takes it back', async ({
  page,
  practice,
}) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '直送订货单').click()
  await expect(cards(page)).toHaveCount(4)
  await cards(page).first().click()

  // The money follows the amount, and stays when the unit changes.
  const money = amountOf(page, '西红柿')
  const amount = lineOf(page, '西红柿').locator('input').nth(1)
  await type(amount, '20')
  await expect(money).toHaveValue('122.2')
  await lineOf(page, '西红柿').locator('button.unit').click()
  await page.getByText('箱', { exact: true }).click()
  await expect(amount).toHaveValue('2')
  await expect(money).toHaveValue('122.2')

  await type(amount, '0')
  await expect(page.getByText('数量不能为0!')).toBeVisible()
  await expect(amount).toHaveAttribute('aria-invalid', 'true')
  await expect(page.locator('.lo-bottom-btn-bar')).toHaveClass(/dimmed/)
  await type(amount, '3')
  await expect(page.locator('.lo-bottom-btn-bar')).not.toHaveClass(/dimmed/)
  await expect(money).toHaveValue('183.3')

  await succeed(page, '保存', '确定要保存该单据吗?', '保存成功')
  expect(await sentLines(practice, 'modify')).toMatchObject([
    { busUnitAmount: 3, price: 56.06, taxPrice: 61.1, moneyWithTax: 183.3 },
  ])
  await expect(money).toHaveValue('183.3')

  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await expect(page.locator('.line-cell input')).toHaveCount(0)
  await succeed(page, '发送EDI', '确定要发送到EDI吗?', '发送成功')
  await expect(button(page, '发送EDI')).toHaveCount(0)
  await succeed(page, '撤销发单', '确定将订货单从供货商EDI上撤回吗?', '撤回成功')
  await practice.change({ resource: 'directOrder', bill: { arriveDate: null } })
  await succeed(page, '反审', '确定要反审该单据吗?', '反审成功')
  await button(page, '保存').click()
  await expect(page.getByText('请先选择到货日期!')).toBeVisible()
})

test('sends a refused order through its approval, with prices fixed by the supplier', async ({
  page,
  practice,
}) => {
  test.slow()
  await practice.settings({ rights: { 'directOrderBill.sysEnableApproval': true } })
  await signIn(page, practice)
  await button(page, '直送订货单').click()
  await cards(page).nth(2).click()

  await expect(button(page, '审核')).toHaveCount(0)
  await page.getByText('更多', { exact: true }).first().click()
  await expect(rowOf(page, '拒绝原因')).toContainText('价格偏高')
  await expect(page.getByPlaceholder('请输入整单备注')).toHaveCount(0)
  await type(lineOf(page, '土豆').locator('input').nth(1), '4')
  await succeed(page, '提交审批', '确定要提交单据?', '提交审批成功')
  expect(await sentLines(practice, 'modify')).toMatchObject([{ busUnitAmount: 4 }])
  await expect(page.locator('.line-cell input')).toHaveCount(0)
  await succeed(page, '审批通过', '确定要审批通过单据?', '审批通过成功')
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await page.goBack()

  // Fixed prices can't be edited, but the amount can.
  await cards(page).nth(1).click()
  await expect(lineOf(page, '鲈鱼').locator('input')).toHaveCount(1)
  await expect(lineOf(page, '鲈鱼')).toContainText('含税金额：￥')
})

test('filters the list by the state of orders at the supplier', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '直送订货单').click()
  await expect(cards(page)).toHaveCount(4)
  await practice.change({ resource: 'directOrder', bill: { ediInteractionFlag: 9 } })
  await page.getByRole('button', { name: 'EDI状态' }).click()
  await page.getByText('已退回', { exact: true }).click()
  await expect(cards(page)).toHaveCount(1)
  const [list] = (await practice.requests({ verb: 'POST', path: '/directOrder/users/' })).slice(-1)
  expect(list?.body).toMatchObject({ billState: null, billSendState: '9', start: 0, length: 50 })
})

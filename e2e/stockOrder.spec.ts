import type { Page } from '@playwright/test'
import { act, amountOf, answer, button, lineOf, pick, press, rowOf, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const row = (page: Page, goods: string) => page.locator('.picker-row', { hasText: goods })
const inputOf = (page: Page, goods: string) => lineOf(page, goods).locator('input').nth(1)

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

async function sent(practice: Practice, m: string) {
  const requests = await practice.requests({ path: '/stockOrder/', m })
  return requests.at(-1)?.body as Record<'detailAdd' | 'detailMdf', object[] | null>
}

test('orders goods by hand and from a plan, at the prices agreed with the supplier', async ({
  page,
  practice,
}) => {
  test.slow()
  await practice.settings({ rights: { 'stockOrderBill.sysstockordermodifyunit': true } })
  await signIn(page, practice)
  await button(page, '采购订货单').click()
  await button(page, '添加单据').click()
  await button(page, '添加品项').click()
  await expect(page.getByText('请先选择供货商!')).toBeVisible()
  await rowOf(page, '供货商').click()
  await pick(page, '青禾蔬菜合作社')

  await button(page, '添加品项').click()
  await button(page, '导入常订品项').click()
  await rowOf(page, '常订品项方案').click()
  await page.getByText('每日蔬菜', { exact: true }).click()
  await button(page, '确定').last().click()
  await page.locator('.plan-line', { hasText: '胡萝卜' }).click()
  await button(page, '6').click()
  await button(page, '导入').click()
  await expect(page.getByRole('button', { name: '厨房库' })).toHaveAttribute('aria-expanded', 'false')

  // Imported lines stay when further goods are picked.
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await row(page, '洋葱').click()
  for (const closed of [page.locator('.keypad-keys'), page.locator('.picker-row')]) {
    await page.goBack()
    await expect(closed).toHaveCount(0)
  }
  await expect(page.getByText('明细：1')).toBeVisible()

  await button(page, '添加品项').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await row(page, '西红柿').click()
  await button(page, '2').click()
  await row(page, '土豆').click()
  await button(page, '3').click()
  await button(page, '确定').click()
  await expect(lineOf(page, '西红柿')).toContainText('箱')
  await expect(amountOf(page, '西红柿')).toHaveValue('122.08')

  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/stockOrderDetails/)
  const [created] = (await practice.requests({ verb: 'POST', path: '/stockOrder' })).slice(-1)
  expect(created?.body).toMatchObject({ stockType: 0, details: [] })

  // A price that differs from the agreed one can't be saved.
  await lineOf(page, '土豆').getByRole('button', { name: '编辑' }).click()
  const price = rowOf(page, '含税单价').locator('input')
  const agreed = await price.inputValue()
  await price.fill('1')
  await rowOf(page, '备注').locator('input').click()
  await expect(page.getByText(/^含税单价：请填写 .* 范围内的数值！$/)).toBeVisible()
  await expect(price).toBeFocused()
  await price.fill(agreed)
  await button(page, '返回').last().click()
  await expect(price).toBeHidden()

  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await lineOf(page, '西红柿').getByRole('button', { name: '查看' }).click()
  await expect(rowOf(page, '含税单价')).toBeVisible()
  await expect(button(page, '确定')).toBeHidden()
  await button(page, '返回').last().click()
  await succeed(page, '发送EDI', '确定要发送到EDI吗?', '发送成功')
  await succeed(page, '撤销发单', '确定将订货单从供货商EDI上撤回吗?', '撤回成功')
  await succeed(page, '复制', '确定要复制该单据吗?', '复制成功')
  await page.goBack()
  await expect(page.locator('article')).toHaveCount(5)
})

/** Opens an order that its own maker has to approve. */
async function openSubmitted(page: Page, practice: Practice, mayEdit: boolean): Promise<void> {
  await practice.settings({
    rights: { 'stockOrderBill.sysEnableApproval': true, 'stockOrderBill.sysSubmitApprovalCanEdit': mayEdit },
  })
  await signIn(page, practice)
  await button(page, '采购订货单').click()
  await expect(page.locator('article')).toHaveCount(3)
  await practice.change({
    resource: 'stockOrder',
    bill: { businessTypeDTO: { id: 'b3', name: '大宗采购' }, progress: '0' },
  })
  await page.locator('article').first().click()
  await succeed(page, '提交审批', '确定要提交单据?', '提交审批成功')
}

test('keeps the memo that an approver writes', async ({ page, practice }) => {
  await openSubmitted(page, practice, false)
  await page.getByRole('tab', { name: '更多' }).click()
  const memo = rowOf(page, '整单备注').locator('input')
  await memo.fill('下周再订')
  await press(page, '存为常订品项方案')
  await button(page, '确定').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(memo).toHaveValue('下周再订')

  await memo.fill('土豆减半')
  await act(page, '审批拒绝', '确定要审批拒绝单据?')
  await page.getByPlaceholder('请输入拒绝理由').fill('库存充足')
  await button(page, '确定').click()
  await expect(page.getByText('审批拒绝成功')).toBeVisible()
  await expect(rowOf(page, '拒绝原因')).toContainText('库存充足')
  await expect(memo).toHaveValue('土豆减半')

  await succeed(page, '提交审批', '确定要提交单据?', '提交审批成功')
  await memo.fill('同意')
  await succeed(page, '审批通过', '确定要审批通过单据?', '审批通过成功')
  await expect(memo).toHaveValue('同意')
})

test('lets the approver correct an amount, and keeps the correction', async ({ page, practice }) => {
  test.slow()
  await openSubmitted(page, practice, true)
  await expect(button(page, '添加品项')).toHaveCount(0)
  await type(inputOf(page, '西红柿'), '5')
  const money = await amountOf(page, '西红柿').inputValue()
  await succeed(page, '审批通过', '确定要审批通过单据?', '审批通过成功')
  expect(await sent(practice, 'modify')).toMatchObject({
    detailAdd: null,
    detailMdf: [{ busUnitAmount: 5, moneyWithTax: Number(money) }],
  })
  await expect(lineOf(page, '西红柿')).toContainText(`含税金额：￥${money}`)
  await expect(page.locator('.line-cell input')).toHaveCount(0)
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
})

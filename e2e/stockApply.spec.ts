/*
 * Follows purchase requisitions from creation through approval, audit and reduction to the copy,
 * and checks the list with its batch actions. The tests act on the page through the shared helpers
 * and compare the results with the requests that the practice server recorded. Several steps
 * change a bill on the server behind the page's back, to see that an outdated page is stopped and
 * can go on after the alert. The first test is one long chain: each state of the bill is the
 * precondition of the next step, so its steps can't be reordered.
 */
import type { Page } from '@playwright/test'
import { act, amountOf, answer, button, closeAlert, lineOf, pick, rowOf, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const row = (page: Page, goods: string) => page.locator('.picker-row', { hasText: goods })
const planLine = (page: Page, goods: string) => page.locator('.plan-line', { hasText: goods })

/**
 * Waits for the success message before it returns, so the next step starts from the new state of
 * the bill.
 */
async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

/** Returns the lines in the last request with this `m`. */
async function sentLines(practice: Practice, m: string, list = 'detailAdd') {
  // The latest matching request counts, because one test can send several. Without a match there
  // is no body to index and the helper throws. `list` chooses between added lines, the default,
  // and changed ones (`detailMdf`).
  const sent = await practice.requests({ path: '/stockApplies', m })
  return (sent.at(-1)?.body as Record<string, object[]>)[list]
}

test('requests goods by hand and from a plan, and goes through approval, reductions and copy', async ({
  page,
  practice,
}) => {
  test.slow()
  // The setting brings in the approval steps, and has to be there before the sign-in.
  await practice.settings({ systemParams: { stockApplyApproval: 1 } })
  await signIn(page, practice)
  await button(page, '采购申请单').click()
  await button(page, '添加单据').click()
  await expect(rowOf(page, '申请机构')).toContainText('梧桐路店')
  await rowOf(page, '单据类型').click()
  await pick(page, '大宗采购')

  // The goods picker opens over the page of warehouses, which stays open.
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await row(page, '胡萝卜').click()
  await button(page, '3').click()
  await button(page, '确定').click()

  await button(page, '导入常订品项').click()
  await rowOf(page, '常订品项方案').click()
  // Confirming without a plan must give a message and keep the dialog open, since the plan is
  // chosen in it right afterwards.
  await button(page, '确定').last().click()
  await expect(page.getByText('请先选择常订品项方案!')).toBeVisible()
  await page.getByText('每日蔬菜', { exact: true }).click()
  await button(page, '确定').last().click()
  // Goods that the bill already has aren't listed. Goods that must be ordered are
  // ticked, and can't be unticked.
  await expect(planLine(page, '胡萝卜')).toBeHidden()
  await planLine(page, '土豆').getByRole('checkbox').click()
  await expect(planLine(page, '土豆').getByRole('checkbox')).toBeChecked()
  await expect(planLine(page, '土豆')).toContainText('参考非税金额：12')
  await button(page, '下一个').click()
  // This digit goes to the tomatoes, the line after the potatoes. The `.` and `5` typed later in
  // the search continue it, which makes the 1.5 in the request below.
  await button(page, '1').click()
  await button(page, '搜索品项').last().click()
  await page.getByPlaceholder('请输入搜索关键词').fill('XHS')
  // While the search is open, the plan stays in the page beneath it. Potatoes don't match the term
  // and are found once, in the plan. Tomatoes are found in both places, hence the `last()`.
  await expect(planLine(page, '土豆')).toHaveCount(1)
  await planLine(page, '西红柿').last().click()
  for (const key of ['.', '5']) await button(page, key).click()
  await button(page, '保存').last().click()
  await expect(planLine(page, '西红柿')).toHaveCount(1)
  await expect(planLine(page, '西红柿').getByRole('checkbox')).toBeChecked()
  await rowOf(page, '常订品项方案').click()
  // Changing the plan would discard its lines. Declining keeps them, and they are imported next.
  await answer(page, '更换常订方案清空常订品项,是否继续?', '取消')
  await button(page, '导入').click()
  await button(page, '保存').click()

  // The sum of the three lines without tax: 8.4 + 12 + 8.4 = 28.8.
  await expect(page.getByText('非税金额：28.8')).toBeVisible()
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/stockApplyOrderDetails/)
  const [created] = (await practice.requests({ verb: 'POST', path: '/stockApplies' })).slice(-1)
  // Lines typed by hand and lines from the plan arrive together, in the order in which they were
  // added. For potatoes, 5 × 2.4 = 12, and 13.1 − 12 leaves 1.1 of tax.
  expect(created?.body).toMatchObject({
    details: [],
    detailAdd: [
      { busUnitAmount: 3, consultTax: 0.065, consultMoney: 8.4, consultMoneyWithTax: 9.15 },
      { busUnitAmount: 5, consultMoney: 12, consultMoneyWithTax: 13.1, consultTaxMoney: 1.1, showPrice: 2.4 },
      { busUnitAmount: 1.5, consultMoney: 8.4, consultMoneyWithTax: 9.15 },
    ],
  })
  // The tick is state of the plan dialog and must not reach the server. `toMatchObject` would let
  // an extra field pass, so this needs its own check.
  expect((created?.body as { detailAdd: object[] }).detailAdd.some((line) => 'checked' in line)).toBe(false)

  // After a refused approval, the lines are edited and submitted again.
  await expect(page.getByText('未提交')).toBeVisible()
  await succeed(page, '提交审批', '确定要提交单据?', '提交审批成功')
  // A submitted bill can't be edited, so the amount is no longer an input. The refusal makes it
  // one again.
  await expect(amountOf(page, '土豆')).toHaveCount(0)
  await act(page, '审批拒绝', '确定要审批拒绝单据?')
  await page.getByPlaceholder('请输入拒绝理由').fill('太多')
  await button(page, '确定').last().click()
  await expect(page.getByText('审批拒绝成功')).toBeVisible()
  await type(amountOf(page, '土豆'), '4')
  await succeed(page, '提交审批', '确定要提交单据?', '提交审批成功')
  // Nobody pressed save: submitting sends the changed line by itself. The money follows the
  // amount, 4 × 2.4 = 9.6.
  expect(await sentLines(practice, 'modify', 'detailMdf')).toMatchObject([
    { busUnitAmount: 4, consultMoney: 9.6, consultMoneyWithTax: 10.48 },
  ])
  await succeed(page, '审批通过', '确定要审批通过单据?', '审批通过成功')
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')

  await button(page, '减单').click()
  // Only 4 are left to reduce, so 4.5 is turned down while it is being typed.
  await type(amountOf(page, '土豆'), '4.5')
  await expect(page.getByText('减单数量只能输入小于"原申购数量-已减单数量"的正值')).toBeVisible()
  // A colleague may have reduced the same goods.
  await type(amountOf(page, '土豆'), '1')
  // The bill changes on the server after the page has loaded it, so the reduction is refused as
  // outdated. Opening the reduction again afterwards works with the current bill.
  await practice.change({ resource: 'stockApplies', bill: { billMemo: '少要土豆' } })
  await button(page, '减单').last().click()
  await closeAlert(page, '单据状态已改变，请核对后再操作')
  await button(page, '减单').click()
  // The second round builds on the first: 4 − 3.9 leaves 0.1, and taking 0.1 leaves 0, so a line
  // can be reduced to nothing. After each round the input is back at 0, ready for the next
  // reduction.
  for (const [taken, left] of [
    ['3.9', '0.1'],
    ['0.1', '0'],
  ] as const) {
    await type(amountOf(page, '土豆'), taken)
    await expect(lineOf(page, '土豆').last()).toContainText(`最终申购数量：${left}`)
    await page.waitForTimeout(350)
    await button(page, '减单').last().click()
    await expect(lineOf(page, '土豆').last()).toContainText(`申购数量：${left}`)
    await expect(amountOf(page, '土豆')).toHaveValue('0')
  }
  await button(page, '减单记录').click()
  await expect(page.getByText('减单人：王芳')).toHaveCount(2)
  await page.goBack()
  await expect(page.getByText('减单人：王芳')).toHaveCount(0)
  await page.goBack()
  // Potatoes are down to 0 and their 12 has left the total: 28.8 − 12 = 16.8.
  await expect(page.getByText('非税金额：16.8')).toBeVisible()

  await succeed(page, '复审', '确定要复审该单据吗?', '复审成功')
  await succeed(page, '取消复审', '确定要取消复审该单据吗?', '取消复审成功')
  await succeed(page, '复制', '确定要复制该单据吗?', '复制成功')
  await page.goBack()
  await expect(page.locator('article')).toHaveCount(4)
})

test('opens the list from a to-do with its filter, and audits several bills together', async ({
  page,
  practice,
}) => {
  test.slow()
  await practice.settings({ systemParams: { stockApplyApproval: 1 } })
  await signIn(page, practice)
  await expect(page.getByText('待办工作')).toBeVisible()
  await practice.change({ resource: 'stockApplies', bill: { progress: '1', viewState: '1' } })
  // The to-do buttons were loaded before the bill was changed, so the page has to be loaded again
  // to count it.
  await page.reload()
  await page.getByRole('button', { name: '审批中待办' }).click()
  await page.getByRole('button', { name: /^采购申请单（1）$/ }).click()
  await expect(page.locator('article')).toHaveCount(1)
  const [list] = await practice.requests({ verb: 'POST', path: '/stockApplies/users/' })
  // The to-do has to set the whole filter, including the fields that must be null. The spreads
  // only group the fields; together they make one object.
  expect(list?.body).toMatchObject({
    ...{ billState: '0', assignState: null, viewState: '1', progress: null, progressRoleId: 'r1' },
    ...{ reCheckState: null, length: 50 },
  })
  // `toMatchObject` accepts extra fields, so the absence of `shopId` is checked separately.
  expect(list?.body).not.toHaveProperty('shopId')
  await practice.change({ resource: 'stockApplies', bill: { progress: '-2' } })

  await button(page, '批量操作').click()
  await button(page, '全选').click()
  const audit = async () => {
    await button(page, '批量审核').click()
    await answer(page, '确定要审核所选单据?')
  }
  await audit()
  // A colleague has approved the bill since the list was loaded.
  await closeAlert(page, '单据状态已改变，请核对后再操作')
  // Neither the batch mode nor the selection is set again, so both must outlast the alert. The
  // bill's new state must have been loaded by then, or the audit would be refused again.
  await audit()
  await expect(page.getByText('审核成功')).toBeVisible()
  await expect(page.locator('article')).toHaveCount(0)
  // The list came with a filter for unaudited bills, which is why the audited one disappeared.
  // Showing all states brings it back for the next steps.
  await page.getByRole('button', { name: '审核状态' }).click()
  await page.getByText('全部', { exact: true }).last().click()

  // Audited bills stay in the list, and can be ticked one by one.
  for (const [name, question, state] of [
    ['复审', '确定要复审所选单据?', '已复审'],
    ['取消复审', '确定要取消复审所选单据?', '已审核'],
  ] as const) {
    // The batch mode is opened anew in each round. The second round needs the state that the first
    // one leaves.
    await button(page, '批量操作').click()
    await page.locator('article').click()
    await button(page, name).click()
    await answer(page, question)
    await expect(page.getByText(`${name}成功`)).toBeVisible()
    await expect(page.locator('article')).toContainText(state)
  }
})

test('opens the picker at once if an organisation has a single warehouse', async ({ page, practice }) => {
  await practice.settings({ systemParams: { customVersion: 'ED_ALDER' } })
  await signIn(page, practice)
  await button(page, '采购申请单').click()
  await button(page, '添加单据').click()
  // The first shop has no warehouse and gets a message instead of the picker. The second has one,
  // so the picker opens without a question about the warehouse.
  for (const shop of ['市集摊位', '地铁口外卖点']) {
    await rowOf(page, '申请公司').click()
    await pick(page, shop)
    await expect(rowOf(page, '申请公司')).toContainText(shop)
    await button(page, '添加品项').click()
    if (shop === '市集摊位') await expect(page.getByText('该机构没有仓库，不能新增!')).toBeVisible()
  }
  // Onions have no reference price.
  await row(page, '洋葱').click()
  await button(page, '4').click()
  await page.locator('.item-number-keyboard-pro').getByText('千克').click()
  await page.getByText('取消', { exact: true }).click()
  // Opening the unit list is enough to send this request, even though the choice is cancelled. The
  // id of the shop may be any string.
  const [units] = await practice.requests({ path: '/accounts/shopId/users/userId/goods/*/units' })
  expect(units?.query).toMatchObject({ type: '0', unitLimit: 'true', shopId: expect.any(String) })
  await button(page, '确定').click()
  // The line names the warehouse although nobody chose it.
  await expect(lineOf(page, '洋葱')).toContainText('外卖点冰柜')
  await expect(lineOf(page, '洋葱')).not.toContainText('参考')

  await rowOf(page, '申请公司').click()
  await pick(page, '梧桐路店')
  await answer(page, '更换申请公司会清空品项,是否继续?')
  await expect(page.getByText('明细：0')).toBeVisible()
})

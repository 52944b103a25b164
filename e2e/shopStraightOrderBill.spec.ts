/*
 * Drives the screens of one kind of order bill in a browser and checks both sides of a step: what
 * the page shows, and what the practice server received. The tests share no state: each one signs
 * in with the `center` account on its own `page` and `practice`, opens the list and goes on from
 * there to a bill or to the search form. Rights, changed bills and refusals are set up on
 * `practice` before the click that depends on them. Amounts and money are compared with the bodies
 * of the recorded requests.
 */
import type { Page } from '@playwright/test'
import {
  act,
  amountOf,
  answer,
  button,
  confirmPicked,
  lineOf,
  openPair,
  pick,
  pickAmount,
  rowOf,
  type,
} from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

const resource = 'shopstraigHtOrderbills'
const cards = (page: Page) => page.locator('article')

test('orders goods through the centre, and sends the order to the supplier', async ({ page, practice }) => {
  test.slow()
  await signIn(page, practice, { account: 'center' })
  await button(page, '直通订货单').click()
  await button(page, '添加单据').click()
  await expect(rowOf(page, '配送中心')).toContainText('城东配送中心')
  // The supplier depends on the shop. The first click on this row therefore brings only a message,
  // and the same click opens the list once a shop is set.
  await rowOf(page, '供货商').click()
  await expect(page.getByText('请先选择门店!')).toBeVisible()
  await rowOf(page, '门店').click()
  await pick(page, '梧桐路店')
  await rowOf(page, '供货商').click()
  await pick(page, '青禾蔬菜合作社')

  // Twenty kilograms become two boxes, for the same money.
  await openPair(page, '蔬菜库', '厨房库')
  await pickAmount(page, '土豆', '30')
  await pickAmount(page, '洋葱', '4')
  await pickAmount(page, '西红柿', '20')
  await page.locator('.item-number-keyboard-pro').getByText('千克').click()
  await page.getByText('箱', { exact: true }).click()
  // Three goods have been picked by now, but the unit list was opened for one of them. A single
  // request shows that units are fetched on demand, not for each picked row.
  expect(await practice.requests({ path: '/accounts/shopId/users/userId/goods/*/units' })).toHaveLength(1)
  await confirmPicked(page)
  await expect(page.getByText('发货仓库：蔬菜库 收货仓库：厨房库')).toBeVisible()
  await expect(amountOf(page, '土豆')).toHaveValue('86.4')
  await button(page, '添加品项').click()
  // The second pair of warehouses is put together inside the picker, where `openPair` chose the
  // first. Goods picked from here on must carry the new pair, which the last expected line below
  // checks.
  await button(page, '添加发货仓库').click()
  await pick(page, '冻品库')
  await button(page, '添加发货仓库（当前仓库:冻品库）').click()
  await pick(page, '冻品库')
  await button(page, '添加收货仓库').click()
  await pick(page, '冷冻库')
  await pickAmount(page, '猪五花肉', '3')
  await confirmPicked(page)

  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/shopStraightOrderBillDetails/)
  // `slice(-1)` keeps the latest POST to this path. If there was none, `made` is undefined and the
  // next assertion fails.
  const [made] = (await practice.requests({ verb: 'POST', path: `/${resource}` })).slice(-1)
  expect(made?.body).toMatchObject({ details: [], houseDTO: { name: '蔬菜库' } })
  // `toMatchObject` ignores extra fields, but the number and order of the lines must agree.
  // Potatoes come to 30 × 2.88 = 86.4 with tax. Onions have no price, so their money is sent as 0
  // and isn't left out. Tomatoes were entered as 20 and are sent as 2 after the change of unit.
  expect((made?.body as { detailAdd: object[] }).detailAdd).toMatchObject([
    { busUnitAmount: 30, price: 2.64, taxPrice: 2.88, moneyWithTax: 86.4, costMoneyWithTax: 78.6 },
    { busUnitAmount: 4, price: 0, moneyWithTax: 0, costMoneyWithTax: 0 },
    { busUnitAmount: 2, unitDTO: { name: '箱' }, moneyWithTax: 134.2, costMoneyWithTax: 122 },
    { outHouseDTO: { name: '冻品库' }, houseDTO: { name: '冷冻库' } },
  ])

  // The refusal has to be in place before the audit, and uses itself up on one request. With the
  // code `otherCheck`, the message comes back as a question, and agreeing to it sends the audit
  // again.
  await practice.refuse({ m: 'editAndCheck' }, { errorCode: 'otherCheck', message: '超出预算' })
  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '超出预算，继续审核吗？')
  await expect(page.getByText('审核成功')).toBeVisible()
  await act(page, '发送EDI', '确定要发送到EDI吗?')
  await expect(page.getByText('发送成功')).toBeVisible()
  await act(page, '撤销发单', '确定将订货单从供货商EDI上撤回吗?')
  await expect(page.getByText('撤回成功')).toBeVisible()
})

test('corrects costs, gifts and units, and removes the lines of an order that is no longer urgent', async ({
  page,
  practice,
}) => {
  test.slow()
  await practice.settings({ rights: { 'shopStraightOrderBill.ShopStraightInCustomPriceAndMoney': true } })
  await signIn(page, practice, { account: 'center' })
  await button(page, '直通订货单').click()
  await cards(page).first().click()
  await expect(page.getByText('明细：5')).toBeVisible()
  await expect(page.locator('.van-collapse-item__title', { hasText: '发货仓库' })).toHaveText([
    '发货仓库：冻品库 收货仓库：冷冻库',
    '发货仓库：冻品库 收货仓库：厨房库',
    '发货仓库：蔬菜库 收货仓库：厨房库',
  ])

  await lineOf(page, '土豆').getByRole('button', { name: '编辑' }).click()
  await type(rowOf(page, '含税成本单价').last().locator('input'), '3')
  await rowOf(page, '成本税率').last().click()
  await page.getByText('13%', { exact: true }).last().click()
  await button(page, '保存').last().click()
  const gift = lineOf(page, '上海青')
  await gift.locator('button.unit').click()
  await page.getByText('筐', { exact: true }).click()
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  const [saved] = await practice.requests({ path: `/${resource}/`, m: 'modify' })
  // The tax is worked out from rounded figures: 3 / 1.13 gives 2.65, 30 × 2.65 gives 79.5, and 13%
  // of that is 10.34, not the 10.5 that separates 90 from 79.5. For the gift, 0.13 × 52.35 would
  // be 6.81, so a cost of 6.98 shows that it isn't recomputed from the rounded amount.
  expect((saved?.body as { detailMdf: object[] }).detailMdf).toMatchObject([
    { costTaxPrice: 3, costMoneyWithTax: 90, costPrice: 2.65, noTaxCostMoney: 79.5, costTaxMoney: 10.34 },
    { busUnitAmount: 0.13, moneyWithTax: 0, costMoneyWithTax: 6.98, taxPrice: 52.35 },
  ])

  const urgent = rowOf(page, '加急标识').getByRole('switch')
  // Switching on asks nothing, so two clicks lead to a single question. Declining it must leave
  // the switch on, and only the confirmed attempt further down empties the bill.
  await urgent.click()
  await urgent.click()
  await answer(page, '确定要更换加急标识吗？会清空明细！', '取消')
  await expect(urgent).toBeChecked()
  await urgent.click()
  await answer(page, '确定要更换加急标识吗？会清空明细！')
  await expect(page.getByText('明细：0')).toBeVisible()
  await act(page, '审核', '确定要审核该单据吗?')
  await expect(page.getByText('单据明细不能为空')).toBeVisible()
})

test("accepts the same goods twice where allowed, and doesn't open a line without an amount", async ({
  page,
  practice,
}) => {
  await practice.settings({ rights: { 'shopStraightOrderBill.ShopStraightInGoodsRepeat': true } })
  await signIn(page, practice, { account: 'center' })
  await button(page, '直通订货单').click()
  // A bill without `autoType` counts as made by a user.
  await practice.change({ resource, bill: { autoType: null }, line: { busUnitAmount: 0 } })
  await cards(page).first().click()

  const empty = lineOf(page, '三黄鸡')
  for (const control of [empty.getByRole('button', { name: '编辑' }), empty.locator('button.unit')]) {
    await control.click()
    await expect(page.getByText('数量不能为0!')).toBeVisible()
    // Waits for the message to go, or the second round would take the message of the first for its
    // own.
    await expect(page.getByText('数量不能为0!')).toBeHidden()
  }

  await openPair(page, '蔬菜库', '厨房库')
  await pickAmount(page, '土豆', '7')
  await confirmPicked(page)
  await expect(lineOf(page, '土豆')).toHaveCount(2)
  // Goods that are already on the bill get a line of their own at the end. The amounts aren't
  // added up.
  await expect(page.locator('.line-cell').last().locator('input').nth(1)).toHaveValue('7')

  // Unlike `otherCheck`, this code offers no way to go on. The failed audit must not cost the user
  // the typed amount or the added line.
  await practice.refuse({ m: 'editAndCheck' }, { errorCode: '1', message: '供货商已停用' })
  await type(empty.locator('input').nth(1), '3')
  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '供货商已停用')
  await expect(empty.locator('input').nth(1)).toHaveValue('3')
  await expect(lineOf(page, '土豆')).toHaveCount(2)
})

test('filters the list by warehouses, and audits several orders despite a warning', async ({
  page,
  practice,
}) => {
  await signIn(page, practice, { account: 'center' })
  await button(page, '直通订货单').click()
  await expect(cards(page)).toHaveCount(3)
  await button(page, '搜索').click()
  await rowOf(page, '发货仓库').click()
  // Warehouses belong to a centre here, so the filter wants the centre first.
  await expect(page.getByText('请先选择配送中心!')).toBeVisible()
  await rowOf(page, '配送中心').click()
  await pick(page, '城东配送中心')
  await rowOf(page, '发货仓库').click()
  await pick(page, '蔬菜库')
  await button(page, '确定').click()
  await expect(cards(page)).toHaveCount(3)

  await practice.refuse({ m: 'batchCheck' }, { errorCode: 'otherCheck', message: '超出预算' })
  await button(page, '批量操作').click()
  await button(page, '全选').click()
  await button(page, '批量审核').click()
  await answer(page, '确定要审核所选单据?')
  await answer(page, '超出预算，继续审核吗？')
  await expect(page.getByText('审核成功')).toBeVisible()
  await expect(cards(page)).toHaveCount(0)
  // Both requests must name the same three bills. The first has `otherCheck` at 1, and the one
  // sent after the user agrees has it at 0.
  const audits = await practice.requests({ m: 'batchCheck' })
  expect(audits.map(({ query, body }) => [query.otherCheck, (body as string[]).length])).toEqual([
    ['1', 3],
    ['0', 3],
  ])
})

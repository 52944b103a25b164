import type { Page } from '@playwright/test'
import {
  act,
  amountOf,
  answer,
  button,
  closeAlert,
  lineOf,
  pick,
  rowOf,
  swipeAway,
  type,
} from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

const keys = async (page: Page, amount: string) => {
  for (const key of amount) await button(page, key).click()
}

/** Chooses a day of next year, for which perishable goods can't be ordered. */
async function orderForNextYear(page: Page): Promise<void> {
  await rowOf(page, '业务日期').click()
  await page.locator('.van-picker-column').first().locator('.van-picker-column__item').last().click()
  await button(page, '确认').click()
}

const lastSent = async (practice: Practice, m: string) =>
  (await practice.requests({ verb: 'PUT', path: '/shoporders/', m })).at(-1)?.body as Record<string, object[]>

test('orders for two warehouses, with the goods that are added automatically, and respects the limits', async ({
  page,
  practice,
}) => {
  test.slow()
  const rights = { 'shopOrderBill.sysOrderGoodsAttachShow': true }
  await practice.settings({ rights })
  await signIn(page, practice)
  await button(page, '门店订货单').click()
  await button(page, '添加单据').click()
  await expect(rowOf(page, '订货方案')).toContainText('每日蔬菜')

  await button(page, '添加品项').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  const row = (goods: string) => page.locator('.picker-row', { hasText: goods })
  await row('胡萝卜').click()
  await keys(page, '3')
  await row('猪五花肉').click()
  await expect(page.getByText('订货数量必须是2的倍数')).toBeVisible()
  // The phone's keyboard stays closed, because it would cover the keypad.
  const search = page.getByPlaceholder('请输入搜索关键词').last()
  await search.click()
  await expect(search).not.toBeFocused()
  await keys(page, '0')
  await row('猪五花肉').click()
  await keys(page, '25')
  await button(page, '确定').click()
  // Tomatoes must always be ordered, and the meat has added its seasoning.
  const lines = page.locator('.van-popup .line-cell')
  await expect(lines).toHaveText([/西红柿/, /胡萝卜/, /猪五花肉/, /小葱.*把4千克$/, /干辣椒.*包1千克$/])
  await button(page, '添加仓库').click()
  await pick(page, '冷冻库')
  await row('三黄鸡').click()
  await keys(page, '4')
  await button(page, '确定').click()
  await button(page, '保存').click()
  await expect(page.getByText('明细：7')).toBeVisible()

  await type(amountOf(page, '猪五花肉'), '15')
  await expect(lineOf(page, '小葱')).toContainText('2千克')
  await expect(lineOf(page, '干辣椒')).toContainText('0千克')
  await type(amountOf(page, '猪五花肉'), '5')
  await expect(page.getByText('明细：5')).toBeVisible()
  await type(amountOf(page, '胡萝卜'), '31')
  await expect(page.getByText(/订货数量必须是2的倍数/)).toBeVisible()
  await type(amountOf(page, '胡萝卜'), '32')

  await succeed(page, '生成单据', '确定生成单据吗?', '生成单据成功')
  await expect(lineOf(page, '胡萝卜')).toContainText('参考非税金额：89.6')
})

test('loses no line when the date changes, and takes an order through copy, plan and approval', async ({
  page,
  practice,
}) => {
  test.slow()
  await practice.settings({
    rights: { 'shopOrderBill.sysOrderGoodsAttachPlan': true },
    systemParams: { shopOrderApproval: 1 },
  })
  await signIn(page, practice)
  await button(page, '门店订货单').click()
  await page.locator('article').first().click()
  await expect(page.getByText('明细：3')).toBeVisible()
  await rowOf(page, '单据类型').click()
  await pick(page, '大宗采购')

  // Unsaved edits are kept, except for perishable goods, whether saved or new.
  await type(amountOf(page, '土豆'), '9')
  await swipeAway(page, '三黄鸡')
  await button(page, '添加品项').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  for (const goods of ['胡萝卜', '小葱']) {
    await page.locator('.picker-row', { hasText: goods }).click()
    await keys(page, '2')
  }
  await button(page, '确定').click()
  await button(page, '保存').last().click()
  await expect(page.getByText('明细：5')).toBeVisible()
  await page.getByText('单据信息').click()

  await practice.refuse({ m: 'getMBDetailList4ModifyWorkDate' }, { message: '服务器忙' })
  await orderForNextYear(page)
  await answer(page, /新业务日期不能订货的明细将会被删除/)
  await answer(page, '服务器忙')
  await expect(page.getByText('明细：5')).toBeVisible()
  await orderForNextYear(page)
  await answer(page, /新业务日期不能订货的明细将会被删除/)
  await expect(page.locator('.line-cell')).toHaveText([/土豆/, /西红柿/, /胡萝卜/])
  await succeed(page, '保存', '确定要保存该单据吗?', '保存成功')
  expect(await lastSent(practice, 'modify')).toMatchObject({
    detailMdf: [{ goodsDTO: { name: '土豆' }, busUnitAmount: 9 }],
    detailAdd: [{ goodsDTO: { name: '西红柿' } }, { goodsDTO: { name: '胡萝卜' } }],
    detailDel: [{ goodsDTO: { code: '1001' } }, { goodsDTO: { name: '三黄鸡' } }],
  })

  await succeed(page, '复制', '确定要复制该单据吗?', '复制成功')
  await succeed(page, '提交审批', '确定要提交单据?', '提交审批成功')
  await expect(amountOf(page, '土豆')).toHaveCount(0)
  await succeed(page, '审批通过', '确定要审批通过单据?', '审批通过成功')

  // The centre adds goods of its own, and shows them before the audit.
  await button(page, '审核').click()
  await expect(page.locator('.popup-page')).toContainText('食用盐')
  await button(page, '继续审核').click()
  await answer(page, '确定要审核所选单据?')
  await answer(page, '审核成功')
  await succeed(page, '反审', '确定要反审该单据吗?', '反审成功')

  // A plan created from the order offers its goods to the next one.
  await button(page, '存为常订品项方案').click()
  await page.getByPlaceholder(/方案/).fill('周末')
  await button(page, '确定').click()
  await expect(page.getByText('保存成功')).toBeVisible()
})

test('orders from often-ordered plans, and requests the goods from the chosen supplier', async ({
  page,
  practice,
}) => {
  await practice.settings({ systemParams: { sysOrderSupplierFilter: 1 } })
  await signIn(page, practice)
  await page.goto('/#/createShopOrder')
  await expect(rowOf(page, '订货方案')).toContainText('每日蔬菜')
  await button(page, '添加品项').click()
  const carrots = page.locator('.plan-line', { hasText: '胡萝卜' })
  async function choosePlans(): Promise<void> {
    await button(page, '导入常订品项').click()
    await page.getByText('常订品项方案').click()
    await page.locator('.van-popup').getByText('周一干货').click()
    await page.locator('.van-popup').getByText('每日蔬菜').click()
    await button(page, '确定').click()
    await expect(carrots).toBeVisible()
  }
  await choosePlans()
  // Once the user has agreed to clear the goods, going back loses nothing more.
  await page.getByText('常订品项方案').click()
  await answer(page, '更换常订方案清空常订品项,是否继续?')
  for (const closed of ['常订方案检索', '常订品项方案']) {
    await button(page, '返回').last().click()
    await expect(page.getByText(closed)).toBeHidden()
  }
  await choosePlans()
  const [asked] = (await practice.requests({ m: 'getOftenOrderGoods' })).slice(-1)
  expect(asked?.body).toMatchObject({ oftenOrderIds: 'o1,o2' })
  await carrots.click()
  await button(page, '4').click()
  const chooseSupplier = async () => {
    await rowOf(page, '供货商').click()
    await pick(page, '青禾蔬菜合作社')
    await answer(page, '更换供货商清空常订品项,是否继续?')
  }
  // A supplier whose goods didn't arrive isn't chosen.
  await practice.break({ m: 'getOftenOrderGoods' }, 'error')
  await chooseSupplier()
  await closeAlert(page, '请求失败')
  await expect(rowOf(page, '供货商')).not.toContainText('青禾蔬菜合作社')
  await chooseSupplier()
  await expect(carrots).toContainText('参考非税单价：2.8')
  await carrots.click()
  await button(page, '6').click()
  await button(page, '导入').click()
  await button(page, '保存').click()
  await expect(page.getByText('明细：3')).toBeVisible()
  // Until a search is saved, it offers to remove the imported lines.
  for (const count of [3, 0]) {
    await button(page, '搜索品项').click()
    await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(count)
    await button(page, '保存').last().click()
    await expect(page.getByRole('checkbox')).toHaveCount(0)
  }

  await succeed(page, '生成单据', '确定生成单据吗?', '生成单据成功')
  const [{ body } = { body: {} }] = (
    await practice.requests({ verb: 'POST', path: '/accounts/s01/shoporders' })
  ).filter(({ path }) => path.endsWith('/shoporders'))
  expect(body).toMatchObject({
    detailAdd: [
      { busUnitAmount: 5, consultMoney: 12, expectSupplierDTO: expect.anything() },
      { busUnitAmount: 6, consultMoney: 16.8, consultTax: 0.065 },
      { busUnitAmount: 0, must: true },
    ],
  })
  expect(JSON.stringify(body)).not.toContain('checked')
})

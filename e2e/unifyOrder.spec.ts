import type { Page } from '@playwright/test'
import { act, answer, button, lineOf, rowOf, scan, scrollTo, swipeAway, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

type Fields = Record<string, unknown>

const resource = '/distributioninbills/'

/** Returns the amount field of a line. */
const amountOf = (page: Page, goods: string, place = 0) =>
  lineOf(page, goods).nth(place).locator('input').first()

const saved = async (practice: Practice, m = 'modify') =>
  (await practice.requests({ path: resource, m })).at(-1)?.body as Fields

async function save(page: Page): Promise<void> {
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
}

async function openReceipt(
  page: Page,
  practice: Practice,
  more: Record<string, boolean> = {},
): Promise<void> {
  const rights = { 'distributionInBill.SysOpenAcceptGroup': true, 'distributionInBill.modifyUnit': true }
  await practice.settings({ rights: { ...rights, ...more } })
  await signIn(page, practice)
  await button(page, '统配入库单').click()
  await page.locator('article').first().click()
  await expect(page.getByText('明细：8')).toBeVisible()
}

test("receives the centre's shipment line by line", async ({ page, practice }) => {
  test.slow()
  await openReceipt(page, practice)
  // The amount can't exceed what was shipped; accepted and weighed amounts can't be changed.
  await type(amountOf(page, '土豆'), '11')
  await expect(page.getByText('不能大于中心出库数量!')).toBeVisible()
  await expect(amountOf(page, '土豆')).toBeFocused()
  await type(amountOf(page, '土豆'), '9.5')
  await expect(lineOf(page, '土豆').first()).toContainText('含税金额：￥24.89')
  await expect(lineOf(page, '上海青').locator('input')).toHaveCount(0)
  await expect(lineOf(page, '猪里脊').locator('input')).toHaveCount(0)
  await swipeAway(page, '西红柿')

  await button(page, '搜索品项').click()
  await scan(page, '6901001000000')
  await expect(page.getByText('此品项已验收不能修改!')).toBeVisible()
  await scan(page, '6902102000000')
  await expect(lineOf(page, '冻鸡腿').last().locator('input')).toHaveValue('1')
  await button(page, '保存').last().click()
  await save(page)
  expect(await saved(practice)).toMatchObject({
    detailMdf: [
      { busUnitInAmount: 9.5, inMoneyWithTax: 24.89 },
      { busUnitInAmount: 1, inMoneyWithTax: 15.81 },
    ],
    detailDel: [{ goodsDTO: { name: '西红柿' } }],
    details: [],
  })
  expect(await saved(practice)).not.toHaveProperty('detailAdd')
  await scrollTo(lineOf(page, '冻鸡腿').first())
  await expect(amountOf(page, '冻鸡腿')).toHaveValue('1')

  // The handheld's scanner counts on both lines of the goods.
  await button(page, '红外扫码').click()
  const potatoes = page.locator('.counted', { hasText: '土豆' })
  await expect(potatoes).toHaveCount(2)
  for (let box = 0; box < 3; box++) await scan(page, '6901101000000')
  await expect(potatoes.first().locator('input')).toHaveValue('10')
  await expect(potatoes.last().locator('input')).toHaveValue('2.5')
  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(amountOf(page, '土豆')).toHaveValue('10')
  await expect(amountOf(page, '土豆', 1)).toHaveValue('2.5')

  // The page also lists a line that has arrived in full, if a scanner has counted it.
  await button(page, '红外扫码').click()
  await expect(potatoes.first().locator('input')).toHaveValue('10')
  await button(page, '返回').last().click()
  await answer(page, /是否关闭页面/)

  await act(page, '审核', '确定要审核该单据吗?')
  await expect(page.getByText('审核成功')).toBeVisible()
  await button(page, '快速领用').click()
  await button(page, '全选').click()
  await button(page, '确认').click()
  await answer(page, '领用成功')
})

test('an amount above the shipped one can be viewed, but not increased by a scan', async ({
  page,
  practice,
}) => {
  await openReceipt(page, practice)
  await practice.change({ resource: 'distributioninbills', line: { rawAmount: 0.5 } })
  await page.reload()
  await amountOf(page, '三黄鸡').click()
  await amountOf(page, '三黄鸡').blur()
  await button(page, '搜索品项').click()
  await expect(page.getByText('搜索品项', { exact: true })).toBeVisible()
  await scan(page, '6902101000000')
  await expect(page.getByText('不能大于中心出库数量!')).toBeVisible()
  await expect(lineOf(page, '三黄鸡').last().locator('input').first()).toHaveValue('0')
})

test('receives lines of the same goods together, and keeps unsaved edits next to the acceptance', async ({
  page,
  practice,
}) => {
  await openReceipt(page, practice)
  await type(amountOf(page, '三黄鸡'), '9')
  // The user's own acceptance below overrides this edit without a message.
  await type(amountOf(page, '西红柿'), '0')
  await button(page, '合批模式').click()
  await expect(page.getByText('明细：7')).toBeVisible()
  await expect(amountOf(page, '土豆')).toHaveValue('15')
  await type(amountOf(page, '土豆'), '4')

  // The page of a group accepts a line meanwhile.
  await button(page, '验收').click()
  const accepted = page.locator('.acceptance', { hasText: '西红柿' })
  await accepted.getByRole('button', { name: '修改数量' }).click()
  await page.locator('.item-number-keyboard').getByText('1', { exact: true }).last().click()
  await button(page, '确认').click()
  await expect(page.getByText('验收成功')).toBeVisible()
  await expect(accepted).toBeHidden()
  await button(page, '已验收').click()
  await expect(accepted).toContainText('验收：1箱')

  // Each group keeps its own choice of filter.
  await page.getByText('综合组').click()
  await button(page, '已验收').click()
  await page.getByText('蔬菜组').click()
  await expect(accepted).toContainText('验收：1箱')

  // Takes a photo of goods whose amount was edited before.
  const chicken = page.locator('.acceptance', { hasText: '三黄鸡' })
  await page.getByText('综合组').click()
  await button(page, '未验收').click()
  await chicken.getByRole('button', { name: '拍照' }).click()
  await page.getByText('拍摄', { exact: true }).click()
  await expect(page.getByText('照片上传成功！')).toBeVisible()
  await button(page, '返回').last().click()

  await expect(page.getByText('明细：8')).toBeVisible()
  await expect(amountOf(page, '土豆')).toHaveValue('0')
  await expect(amountOf(page, '土豆', 1)).toHaveValue('4')
  await expect(amountOf(page, '三黄鸡')).toHaveValue('9')
  await expect(lineOf(page, '西红柿').locator('input')).toHaveCount(0)
  await save(page)
  expect((await saved(practice)).detailMdf).toMatchObject([
    { busUnitInAmount: 0, inMoneyWithTax: 0 },
    { busUnitInAmount: 4 },
    { busUnitInAmount: 9, images: [{}] },
  ])

  // The button "验收" accepts the shipped amount, with its total.
  await button(page, '验收').click()
  await page.getByText('综合组').click()
  await expect(chicken).toContainText('出库数：10')
  await chicken.getByRole('button', { name: '验收' }).click()
  await expect(page.getByText('验收成功')).toBeVisible()
  expect(await saved(practice, 'accept')).toMatchObject([
    { checkAmount: 10, inMoney: 198, taxInMoney: 17.82, inMoneyWithTax: 215.82 },
  ])

  // Confirming the proposed amount also sends its own total.
  await page.locator('.acceptance', { hasText: '冻鸡腿' }).getByRole('button', { name: '修改数量' }).click()
  await button(page, '确认').click()
  await expect.poll(() => saved(practice, 'accept')).toMatchObject([{ checkAmount: 0, inMoneyWithTax: 0 }])
})

test('lets users scan who may not edit amounts, but never more than was shipped', async ({
  page,
  practice,
}) => {
  await openReceipt(page, practice, { 'distributionInBill.modifyAmount': false })
  await page.evaluate(() => void (window.playedDevices.cameraCode = '6901101000000'))
  await button(page, '扫码入库').click()
  await button(page, '编辑品项').last().click()
  await answer(page, '在本仓库不存在该品项')
  await button(page, '编辑品项').first().click()
  await expect(rowOf(page, '累计入库数：')).toContainText('15')
  await button(page, '完成').click()
  await answer(page, '收货数量不可大于出库数量!')
  await page.getByText('覆盖').click()
  await page.getByText('门店入库数：', { exact: true }).last().click()
  await button(page, '2').click()
  await button(page, '完成').click()
  await button(page, '保存').last().click()
  await expect(lineOf(page, '土豆').first()).toContainText('门店入库数：10千克')
  await expect(lineOf(page, '土豆').last()).toContainText('门店入库数：2千克')

  await button(page, '红外扫码').click()
  const chicken = page.locator('.counted', { hasText: '三黄鸡' })
  await expect(chicken).toBeVisible()
  await scan(page, '6902101000000')
  await expect(chicken.locator('input').first()).toHaveValue('1')
})

import type { Page } from '@playwright/test'
import { act, answer, button, lineOf, rowOf, scan, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

type Fields = Record<string, unknown>

/** Returns a field of a line: 0 is the money with tax, 1 the amount, 2 the amount in the second unit. */
const fieldOf = (page: Page, goods: string, place = 0) =>
  lineOf(page, goods).first().locator('input').nth(place)

const saved = async (practice: Practice) =>
  (await practice.requests({ path: '/shopstraightinbills/', m: 'modify' })).at(-1)?.body as Fields

async function openReceipt(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice)
  await button(page, '直通入库单').click()
  await page.locator('article', { hasText: '青禾蔬菜合作社' }).click()
  await expect(page.getByText('明细：5')).toBeVisible()
}

test('receives goods by hand that have passed through the centre', async ({ page, practice }) => {
  await openReceipt(page, practice)
  // Another unit, for the same money.
  await lineOf(page, '西红柿').getByRole('button', { name: /箱/ }).click()
  await page.locator('.van-action-sheet__name', { hasText: '千克' }).click()
  await expect(fieldOf(page, '西红柿', 1)).toHaveValue('20')
  await type(fieldOf(page, '西红柿', 1), '19.5')
  await expect(fieldOf(page, '西红柿')).toHaveValue('119.03')
  await expect(lineOf(page, '土豆').locator('input')).toHaveCount(1)
  await lineOf(page, '西红柿').getByLabel('编辑').click()
  await expect(rowOf(page, '差异数量')).toContainText('0.5')
  await button(page, '保存').last().click()

  await button(page, '搜索品项').click()
  await scan(page, '6902101000000')
  await expect(lineOf(page, '三黄鸡').last().locator('input').nth(2)).toHaveValue('1')
  await button(page, '保存').last().click()

  await act(page, '保存单据', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(fieldOf(page, '西红柿')).toHaveValue('119.03')
  expect(await saved(practice)).toMatchObject({
    detailMdf: [
      { busUnitInAmount: 19.5, rawAmount: 20, unitDTO: { name: '千克' }, inMoneyWithTax: 119.03 },
      { busUnitInAmount: 1, additional: { assistUnitAmount: 1 } },
    ],
    details: [],
  })

  // Corrections after a refusal are kept, unless another bill is opened.
  await type(fieldOf(page, '西红柿', 1), '18')
  await practice.refuse({ m: 'editAndCheck' }, { message: '帐存正在计算' })
  await act(page, '审核单据', '确定要审核该单据吗?')
  await answer(page, '帐存正在计算')
  await expect(fieldOf(page, '西红柿', 1)).toHaveValue('18')
  await act(page, '审核单据', '确定要审核该单据吗?')
  await expect(page.getByText('审核成功')).toBeVisible()
  await button(page, '快速领用').click()
  await button(page, '全选').click()
  await button(page, '确认').click()
  await answer(page, '领用成功')
})

test('counts scanned goods on the line that the user chooses', async ({ page, practice }) => {
  // Scanning works without the permission to edit amounts.
  await practice.settings({ rights: { 'shopStraightInBill.editAmount': false } })
  await openReceipt(page, practice)
  await button(page, '红外扫码').click()
  const counts = page.locator('.counted')
  const chicken = counts.filter({ hasText: '三黄鸡' })
  await expect(chicken.first()).toBeVisible()

  // Ten scanned kilograms make a box; none is lost, even though the sign-in expires at the first one.
  await practice.refuse({ m: 'getGoodsByBarCode4Modify' }, { errorCode: '402' })
  for (let kilogram = 0; kilogram < 10; kilogram++) await scan(page, '6901104000000')
  await answer(page, '登录超时，请重新登录！')
  await expect(counts.filter({ hasText: '西红柿' }).locator('input').first()).toHaveValue('1')
  await page.getByPlaceholder('请输入搜索关键词').last().fill('')
  await expect(chicken).toHaveCount(2)
  await chicken.last().getByText('三黄鸡').click()
  await scan(page, '6902101000000')
  await scan(page, '6901001000000')
  await scan(page, '6902101000000')
  await scan(page, '6901101000000')
  await expect(page.getByText('该品项数量不能修改!')).toBeVisible()
  await scan(page, '6902003000000')
  await expect(page.getByText('无此品项!')).toBeVisible()
  await page.getByPlaceholder('请输入搜索关键词').last().fill('三黄鸡')
  await expect(chicken.last().locator('input').first()).toHaveValue('2')

  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  const { detailMdf } = await saved(practice)
  expect(detailMdf).toMatchObject([
    { busUnitInAmount: 1, inMoneyWithTax: 61.04, additional: { redScan: 1 }, notFreightMoneyWithTax: 61.04 },
    { busUnitInAmount: 1, giftFlag: true, inMoneyWithTax: 0 },
    { busUnitInAmount: 2, inHouseDTO: { name: '冷冻库' }, additional: { redScan: 1, assistUnitAmount: 2 } },
  ])
})

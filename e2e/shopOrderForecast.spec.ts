import type { Page } from '@playwright/test'
import { answer, button, loseAnswer, pick, rowOf, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const title = (page: Page, text: string) => page.getByRole('heading', { name: text, exact: true })
const field = (page: Page, label: string) => rowOf(page, label).locator('input')

async function openForecast(page: Page): Promise<void> {
  await button(page, '智能订货').click()
  await expect(rowOf(page, '智能订货方案：')).toContainText('平日预估')
  await expect(rowOf(page, '订货仓库：')).toContainText('厨房库')
}

const generated = (practice: Practice) => practice.requests({ m: 'getSmartOrderDetails' })

test("orders the amounts of a forecast once, and shows the forecast's settings", async ({
  page,
  practice,
}) => {
  test.slow()
  await signIn(page, practice)
  await page.goto('/#/createShopOrder')
  await expect(rowOf(page, '订货方案')).toContainText('每日蔬菜')
  await openForecast(page)

  await button(page, '下一步').click()
  await expect(page.getByText('请点击计算“参考营业额”！')).toBeVisible()
  await button(page, '点击计算').click()
  await expect(field(page, '预估营业额：')).toHaveValue('3500')
  // Changing a setting resets the figures.
  await page.getByText('天气影响：').click()
  await page.getByRole('radio', { name: '下雨' }).click()
  await expect(field(page, '预估营业额：')).toHaveValue('0')

  // Turnovers typed day by day replace the forecast, until the user clears them.
  await button(page, '日额预估').click()
  const days = page.locator('.day-table input')
  for (const [index, money] of ['1000', '2000', '600'].entries()) await days.nth(index).fill(money)
  await expect(days.nth(4)).toHaveValue('1800')
  await button(page, '保存至预估营业额').click()
  await expect(field(page, '预估营业额：')).toHaveValue('3600')
  await expect(field(page, '预估营业额：')).toBeDisabled()
  await type(field(page, '预计可用（采购周期）：'), '45')
  await answer(page, '修改预计可用，将会清空日额预估数据，是否确认修改?', '取消')
  await expect(field(page, '预计可用（采购周期）：')).toHaveValue('2')
  await rowOf(page, '订货仓库：').click()
  await pick(page, '冷冻库')
  await answer(page, '更换仓库，将会清空日额预估数据，是否确认修改?', '取消')
  await expect(rowOf(page, '订货仓库：')).toContainText('厨房库')

  await button(page, '下一步').click()
  const dish = page.locator('.estimate', { hasText: '红烧肉' })
  await type(dish.locator('input').first(), '0.3')
  await expect(dish.locator('input').last()).toHaveValue('2')
  await type(page.locator('.estimate', { hasText: '宫保鸡丁' }).locator('input').last(), '0')
  await page.getByText('原料预估').click()
  await type(page.locator('.estimate', { hasText: '胡萝卜' }).locator('input'), '0')

  // The order is created, but the response is lost: the next attempt finds the order.
  await loseAnswer(page, 'PUT', /getSmartOrderDetails/)
  await button(page, '生成明细').click()
  await button(page, '确认').click()
  await button(page, '生成明细').click()
  await expect(page.getByText('生成单据成功')).toBeVisible()
  await expect(page.getByText('明细：2')).toBeVisible()
  const [{ body } = { body: {} }, ...more] = await generated(practice)
  expect(more).toHaveLength(0)
  expect(body).toMatchObject({
    ...{ influence: -0.1, otherInf: 0.2, infName: '下雨', recMoney: 3600, date: 2, houseId: 's01h1' },
    averDay: [{ money: 1000 }, { money: 2000 }, { rq: '安全额', money: 600 }],
    ...{ foods: [{ foodCustomCount: 2 }], goods: [{ customCount: 4 }, { customCount: 11 }] },
  })
  expect(body).not.toHaveProperty('mobileBill.detailAdd')

  await button(page, '智能订货依据').click()
  await expect(page.getByText('共2个品项')).toBeVisible()
  await button(page, '日额依据').click()
  await expect(title(page, '查看录入的日额')).toBeVisible()
  await expect(page.locator('.day-table')).toContainText('3600')
})

test('adds the lines of a forecast to a stored order, by the turnover of another store', async ({
  page,
  practice,
}) => {
  await practice.settings({ systemParams: { sysSmartOrderRefShop: 1 } })
  await signIn(page, practice)
  await button(page, '门店订货单').click()
  await page.locator('article').first().click()
  await expect(page.getByText('明细：3')).toBeVisible()
  await button(page, '智能订货').click()
  await answer(page, '智能订货会清空品项,是否继续?')
  await expect(rowOf(page, '智能订货方案：')).toContainText('平日预估')

  await rowOf(page, '参考其他门店：').getByRole('checkbox').click()
  await button(page, '点击计算').click()
  await expect(page.getByText('请选择要参考的其他门店！')).toBeVisible()
  await rowOf(page, '参考其他门店：').click()
  await pick(page, '大学城店')
  await button(page, '点击计算').click()
  await expect(rowOf(page, '参考营业额：')).toContainText('4200')

  await practice.refuse({ m: 'getSmartOrderDetails' }, { message: '服务器忙' })
  await button(page, '下一步').click()
  await button(page, '生成明细').click()
  await answer(page, '服务器忙')
  await button(page, '生成明细').click()
  await expect(page.getByText('成功！')).toBeVisible()
  await expect(page.getByText('明细：3')).toBeVisible()
  await expect(page.locator('.line-cell').last()).toContainText('猪五花肉')
  const { bills } = await practice.held('shoporders')
  expect(bills.at(-1)?.details).toHaveLength(3)
})

import type { Page } from '@playwright/test'
import { answer, button, lineOf, scan } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

type Lines = Record<string, unknown>[] | null
type Sent = { detailAdd: Lines; detailMdf: Lines; detailDel: Lines }

const potatoes = '6901101000000'
const chicken = '6902102000000'
const unknown = '6909999000000'

const popup = (page: Page) => page.locator('.popup-page')
const searchField = (page: Page) => page.getByPlaceholder('请输入搜索关键词').first()
const aim = (page: Page, code: string) =>
  page.evaluate((read) => void (window.playedDevices.cameraCode = read), code)

/** Opens the newest bill: 15 of greens, 40 of potatoes and 20 of tomatoes for the kitchen's warehouse. */
async function openBill(page: Page, practice: Practice, place = 0): Promise<void> {
  await practice.settings({ rights: { 'shopStockInBill.billMemoRequired': false } })
  await signIn(page, practice)
  await page.goto('/#/stockInBill')
  await page.locator('article').nth(place).click()
  await expect(page.getByText(/^明细：\d/)).toBeVisible()
}

/** Saves the bill once the popups are closed, and returns the request's content. */
async function save(page: Page, practice: Practice): Promise<Sent> {
  await expect(popup(page)).toHaveCount(0)
  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  const saves = await practice.requests({ verb: 'PUT', m: 'modify' })
  return saves.at(-1)?.body as Sent
}

test('counts goods by scanner, and loses or duplicates none if the save fails', async ({
  page,
  practice,
}) => {
  await openBill(page, practice)
  await button(page, '红外扫码').click()
  await scan(page, unknown)
  await expect(page.getByText('当前无此品项!')).toBeVisible()

  // The second code arrives while the first is being looked up, the third while the app asks for a warehouse.
  await practice.delay({ m: 'getGoodsByBarCode4Modify' }, 1000)
  await scan(page, chicken)
  await scan(page, chicken)
  await expect(page.getByText('请选择仓库')).toBeVisible()
  await scan(page, potatoes)
  await page.getByText('冷冻库').click()
  await expect(lineOf(page, '土豆').locator('input').last()).toHaveValue('41')
  await searchField(page).fill('')
  await expect(lineOf(page, '冻鸡腿')).toHaveCount(1)
  await expect(lineOf(page, '冻鸡腿').locator('input').last()).toHaveValue('2')

  // A count of 0 doesn't change the line: its amount and total stay.
  const greens = popup(page).locator('.line-cell', { hasText: '上海青' }).locator('input')
  await greens.fill('3')
  await greens.fill('0')
  await greens.blur()
  await page.waitForTimeout(300)
  await practice.refuse({ m: 'modify' }, { message: '网络繁忙' })
  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await answer(page, '网络繁忙')

  await expect(page.getByText('明细：4')).toBeVisible()
  expect(await save(page, practice)).toMatchObject({
    detailAdd: [{ busUnitInAmount: 2, inHouseDTO: { name: '冷冻库' }, additional: { redScan: 1 } }],
    detailMdf: [
      { goodsDTO: { name: '上海青' }, busUnitInAmount: 15, inMoneyWithTax: 52.32 },
      { goodsDTO: { name: '土豆' }, busUnitInAmount: 41, additional: { redScan: 1 } },
    ],
    detailDel: null,
  })
  await expect(page.getByText('明细：4')).toBeVisible()
})

test('keeps a code out of the focused amount field', async ({ page, practice }) => {
  await openBill(page, practice)
  const greens = lineOf(page, '上海青').locator('input').last()
  for (const code of [potatoes, '69011010']) {
    await greens.focus()
    await scan(page, code)
  }
  await greens.blur()
  await expect(greens).toHaveValue('15')
  await greens.selectText()
  await page.keyboard.type('16.25', { delay: 90 })
  await greens.blur()
  await expect(greens).toHaveValue('16.25')
  const saved = await save(page, practice)
  expect(saved.detailMdf).toMatchObject([{ goodsDTO: { name: '上海青' }, busUnitInAmount: 16.25 }])
})

test('creates a new bill from counted goods at once', async ({ page, practice }) => {
  await practice.settings({ rights: { 'shopStockInBill.billMemoRequired': false } })
  await signIn(page, practice)
  await page.goto('/#/createStockInBill')
  await button(page, '红外扫码').click()
  await expect(page.getByText('请先选择供货商!')).toBeVisible()
  await page.getByText('供货商', { exact: true }).click()
  await page.getByText('丰源粮油').click()
  await expect(popup(page)).toHaveCount(0)

  await button(page, '红外扫码').click()
  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page.getByText('单据明细不能为空')).toBeVisible()
  await scan(page, potatoes)
  await page.getByText('干货库').click()
  await scan(page, potatoes)
  await expect(lineOf(page, '土豆').locator('input').last()).toHaveValue('2')

  await practice.refuse({ verb: 'POST', path: '/stockinbills' }, { message: '网络繁忙' })
  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗?')
  await answer(page, '网络繁忙')
  await expect(popup(page)).toHaveCount(0)
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/stockInBillDetails\?orderId=/)
  await expect(page.getByText('明细：1')).toBeVisible()
  await expect(lineOf(page, '土豆').locator('input').last()).toHaveValue('2')
})

test('asks before counted goods are dropped, also on the back key', async ({ page, practice }) => {
  await openBill(page, practice)
  await button(page, '红外扫码').click()
  await scan(page, potatoes)
  await expect(lineOf(page, '土豆').locator('input').last()).toHaveValue('41')
  await page.goBack()
  await expect(page.getByText('若已修改,请先保存单据')).toBeVisible()
  await button(page, '取消').click()
  await expect(lineOf(page, '土豆').locator('input').last()).toHaveValue('41')
  await expect(lineOf(page, '土豆').last()).toContainText('107.42')
  await page.goBack()
  await answer(page, '若已修改,请先保存单据')
  await expect(page.getByText('红外扫码品项')).toBeHidden()
  await expect(page.getByText('明细：3')).toBeVisible()
})

test('receives goods with the camera, warehouse by warehouse', async ({ page, practice }) => {
  await openBill(page, practice)
  await button(page, '扫码入库').click()
  await button(page, '添加仓库').click()
  await expect(page.getByText('冷冻库')).toBeVisible()
  await expect(page.locator('.paged-rows').getByText('厨房库')).toBeHidden()
  await aim(page, unknown)
  await page.getByText('冷冻库').click()
  await expect(page.getByText('当前无此品项!')).toBeVisible()

  await aim(page, potatoes)
  await button(page, '编辑品项').click()
  await page.getByText('数量：').click()
  await button(page, '5').click()

  // 15 are added; the next code fails, and they aren't added again.
  await practice.refuse({ path: '/getscancodebysm' }, { message: '网络繁忙' })
  await button(page, '继续').click()
  await answer(page, '网络繁忙')
  await button(page, '继续').click()
  await page.getByText('覆盖').click()
  await page.getByText('累加').click()
  await button(page, '关闭').click()
  await answer(page, /若已修改/, '取消')
  await button(page, '完成').click()
  await expect(lineOf(page, '土豆').last()).toContainText('56')
  await button(page, '保存').last().click()

  expect(await save(page, practice)).toMatchObject({ detailAdd: null, detailMdf: [{ busUnitInAmount: 56 }] })
})

test('searches lines by scanner, and sets the date of many at once', async ({ page, practice }) => {
  await openBill(page, practice)
  await button(page, '搜索品项').click()
  await button(page, '扫码').click()
  await expect(page.getByText('当前入库仓库：厨房库')).toBeVisible()
  await scan(page, potatoes)
  await expect(lineOf(page, '土豆').locator('input').last()).toHaveValue('1')
  await expect(lineOf(page, '土豆').last().locator('input').first()).toHaveValue('2.62')
  // For a label with batch and date, the user chooses how to add it; each label asks.
  await scan(page, `${potatoes};5;PC0107;2026-01-07`)
  await scan(page, `${potatoes};2;PC0107;2026-01-07`)
  await page.getByText('累加数量').click()
  await expect(lineOf(page, '土豆').locator('input').last()).toHaveValue('6')
  await page.getByText('累加数量').click()
  await expect(lineOf(page, '土豆').locator('input').last()).toHaveValue('8')
  await scan(page, unknown)
  await expect(page.getByText('当前仓库无此品项!')).toBeVisible()
  await button(page, '取消扫码').click()

  await searchField(page).press('Enter')
  // The bill below shows the same lines.
  await expect(popup(page).getByRole('checkbox')).toHaveCount(3)
  await page.getByRole('checkbox').first().click()
  await button(page, '批量设置').click()
  await button(page, '确认').click()
  await button(page, '保存').last().click()

  const today = await page.evaluate(() => new Date().setHours(0, 0, 0, 0))
  expect(await save(page, practice)).toMatchObject({
    detailMdf: [
      { goodsDTO: { name: '上海青' }, productDate: today, busUnitInAmount: 15 },
      { goodsDTO: { name: '土豆' }, batchCode: 'PC0107', busUnitInAmount: 8, autoType: 3 },
    ],
  })
})

test('issues received goods to a department at once', async ({ page, practice }) => {
  await openBill(page, practice, 2)
  await button(page, '快速领用').click()
  await button(page, '确认').click()
  await expect(page.getByText('请先选择品项!')).toBeVisible()
  await page.getByRole('checkbox').first().click()
  await searchField(page).fill('ddy')
  await page.getByText('领用部门').click()
  await page.getByText('凉菜部').click()
  await expect(popup(page)).toHaveCount(1)

  await practice.refuse({ m: 'quickAccess' }, { message: '网络繁忙' })
  await button(page, '确认').click()
  await answer(page, '网络繁忙')
  await expect(page.getByText('网络繁忙')).toBeHidden()
  await button(page, '确认').click()
  await answer(page, '领用成功')
  await expect(page.getByText('快速生成部门领用')).toBeHidden()
  await expect(page.getByText('领用中')).toBeVisible()
  const [, issue] = await practice.requests({ m: 'quickAccess' })
  expect(issue?.body).toMatchObject({ departmentId: 'd2', detailIds: [expect.any(String)] })
})

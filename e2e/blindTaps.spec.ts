import type { Locator, Page } from '@playwright/test'
import { amountOf, answer, button, lineOf, press } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

async function middleOf(target: Locator): Promise<[x: number, y: number]> {
  await target.click({ trial: true })
  const box = await target.boundingBox()
  if (!box) throw new Error('nothing to tap')
  return [box.x + box.width / 2, box.y + box.height / 2]
}

/**
 * As a wet finger does: the second tap comes to the same place, `pause` after what the first one `brings`. The page's
 * time stands still meanwhile, however busy the machine is.
 */
async function tapTwice(target: Locator, brings: Locator, pause = 150): Promise<void> {
  const page = target.page()
  const place = await middleOf(target)
  const now = Date.now()
  await page.clock.setFixedTime(now)
  await page.touchscreen.tap(...place)
  await expect(brings).toBeVisible()
  await page.clock.setFixedTime(now + pause)
  await page.touchscreen.tap(...place)
}

async function openBill(page: Page, family: string): Promise<void> {
  await button(page, family).click()
  await page.locator('article').first().click()
  await expect(page.locator('.line-cell').first()).toBeVisible()
}

test('two taps choose goods; the keypad that they bring takes what is typed next, however quickly', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await openBill(page, '调拨申请单')
  await button(page, '添加品项').click()
  const goods = page.locator('.picker-row')
  const typed = page.locator('.keypad-line strong')

  await tapTwice(goods.nth(5), typed)
  await expect(typed).toHaveText('0')
  await button(page, '收起键盘').click()

  await goods.first().tap()
  const keys = await Promise.all(['1', '0', '5', '5'].map((key) => middleOf(button(page, key))))
  for (const key of keys) await page.touchscreen.tap(...key)
  await expect(typed).toHaveText('1055')
})

test('two taps on an amount or a unit change no other line, and choose nothing', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await openBill(page, '采购入库单')

  const amount = amountOf(page, '上海青')
  await tapTwice(amount, amount)
  await expect(page.getByText('业务日期')).toBeHidden()
  await expect(amount).toBeFocused()
  await amount.blur()

  await tapTwice(lineOf(page, '西红柿').locator('.unit').last(), button(page, '箱'))
  await button(page, '箱').click()
  await expect(lineOf(page, '西红柿').locator('.unit').last()).toHaveText('箱')
})

test('two taps agree to one question, not to the next one', async ({ page, practice }) => {
  await practice.refuse({ m: 'editAndCheck' }, { errorCode: 'otherCheck', message: '库存不足' })
  await signIn(page, practice, { account: 'center' })
  await page.goto('/#/uniformDistributionOut')
  await page.locator('article').first().click()
  await press(page, '审核')
  await tapTwice(button(page, '确认'), page.getByText('库存不足，继续审核吗？'), 500)
  await answer(page, '库存不足，继续审核吗？', '取消')
  expect(await practice.requests({ m: 'editAndCheck' })).toHaveLength(1)
})

test('two taps go back once; whoever goes on is asked about what was typed', async ({ page, practice }) => {
  await signIn(page, practice)
  await openBill(page, '采购入库单')
  await button(page, '搜索品项').click()
  const search = page.locator('.popup-page').first()
  const boxes = await search.locator('.line-cell').locator('xpath=..').getByRole('checkbox').all()
  const places = await Promise.all(boxes.slice(0, 3).map(middleOf))
  for (const place of places) await page.touchscreen.tap(...place)
  await expect(search.getByRole('checkbox', { checked: true })).toHaveCount(3)

  const amount = search.locator('.line-cell input').first()
  await amount.fill('7')
  await amount.blur()

  await search.getByRole('button', { name: '编辑', exact: true }).first().tap()
  const back = button(page, '返回').last()
  await expect(page.locator('.popup-page')).toHaveCount(2)
  await tapTwice(back, search)
  await expect(page.locator('.popup-page')).toHaveCount(1)
  await expect(amount).toHaveValue('7')

  await search.getByRole('button', { name: '编辑', exact: true }).first().tap()
  await expect(page.locator('.popup-page')).toHaveCount(2)
  await tapTwice(back, search, 600)
  await answer(page, /若已修改/, '取消')
  await expect(amount).toHaveValue('7')
})

test('a refused amount stays in view until it is corrected', async ({ page, practice }) => {
  await signIn(page, practice)
  await openBill(page, '统配入库单')
  await amountOf(page, '土豆').fill('11')
  await page.locator('.line-groups .van-collapse-item__title').first().tap()
  await expect(page.getByText('不能大于中心出库数量!')).toBeVisible()
  await expect(amountOf(page, '土豆')).toBeFocused()
  await amountOf(page, '土豆').fill('9')
  await amountOf(page, '土豆').blur()
  await press(page, '保存')
  await expect(page.getByText('确定要保存该单据吗?')).toBeVisible()
})

import type { Locator, Page } from '@playwright/test'
import { amountOf, answer, button, confirmPicked, lineOf, pickAmount, press } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

async function middleOf(target: Locator): Promise<[x: number, y: number]> {
  await target.click({ trial: true })
  const box = await target.boundingBox()
  if (!box) throw new Error('nothing to tap')
  return [box.x + box.width / 2, box.y + box.height / 2]
}

/**
 * Taps twice in the same place, like a wet finger. The second tap comes `pause` milliseconds after `brings`
 * has appeared; the page's clock stands still meanwhile, so a busy machine makes no difference.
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

test('a double tap chooses goods, and the keypad that it opens accepts the keys typed next, however quickly', async ({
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

  // Types with two thumbs: the second one touches before the first one lifts, and slips a little.
  const [one, , five] = keys.map(([x, y], id) => ({ x, y, id }))
  if (!one || !five) throw new Error('no keys')
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: object[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: touchPoints as (typeof one)[] })
  await touch('touchStart', one)
  await touch('touchStart', one, five)
  await touch('touchMove', one, { ...five, x: five.x + 20 })
  await touch('touchEnd', one)
  await touch('touchEnd')
  await expect(typed).toHaveText('105515')

  // A swipe that begins on a key types nothing.
  await touch('touchStart', one)
  await touch('touchMove', { ...one, y: one.y + 120 })
  await touch('touchEnd')
  await button(page, '0').tap()
  await expect(typed).toHaveText('1055150')
})

test('a tap never hits content that moves under the finger after it has lifted', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await openBill(page, '调拨申请单')
  await button(page, '添加品项').click()
  const goods = page.locator('.picker-row')
  const [first, second] = [await middleOf(goods.nth(0)), await middleOf(goods.nth(1))]
  const clicked = page.evaluate((distance) => {
    const scroll = () => document.querySelector('.paged-rows')?.scrollBy(0, distance)
    document.addEventListener('touchend', scroll, { once: true })
    return new Promise((resolve) => {
      addEventListener('click', () => requestAnimationFrame(resolve), { capture: true, once: true })
    })
  }, second[1] - first[1])
  await page.touchscreen.tap(...first)
  await clicked
  expect(await page.locator('.picker-row.active').count()).toBe(0)
  await page.touchscreen.tap(...(await middleOf(goods.nth(2))))
  await expect(page.locator('.picker-row.active')).toHaveCount(1)
})

test('a double tap on an amount or a unit changes no other line, and chooses nothing', async ({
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

test('a double tap on a bill ticks it in batch mode', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '采购入库单').click()
  await button(page, '批量操作').click()
  const ticked = page.getByRole('checkbox', { checked: true })
  await tapTwice(page.locator('article h3').first(), ticked, 400)
  await expect(ticked).toHaveCount(1)
})

test('a page that is sliding away accepts no more taps', async ({ page, practice }) => {
  await signIn(page, practice)
  await openBill(page, '采购入库单')
  await button(page, '搜索品项').click()
  const search = page.locator('.popup-page')
  const unit = await middleOf(search.locator('.unit').last())
  const save = await middleOf(search.getByRole('button', { name: '保存' }))
  await page.addStyleTag({
    content: 'html .van-popup.van-popup-slide-right-leave-active { transition-duration: 2s !important }',
  })
  await page.touchscreen.tap(...save)
  await page.waitForFunction(() => document.querySelector('.van-popup-slide-right-leave-active'))
  await page.touchscreen.tap(...unit)
  await expect(search).toHaveCount(0)
  await expect(page.locator('.van-action-sheet')).toBeHidden()
})

test('a button accepts a tap as soon as its message has faded', async ({ page, practice }) => {
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await signIn(page, practice, { account: 'center' })
  await page.goto('/#/createStockQuotation')
  const place = await middleOf(button(page, '添加品项'))
  await page.clock.setFixedTime(Date.now())
  const message = page.getByText('请先选择买方!')
  for (let tap = 0; tap < 2; tap++) {
    await page.touchscreen.tap(...place)
    await expect(message).toBeVisible()
    await expect(page.locator('.van-overlay')).toBeHidden()
  }
})

test('a double tap answers one question, but not the next one', async ({ page, practice }) => {
  await practice.refuse({ m: 'editAndCheck' }, { errorCode: 'otherCheck', message: '库存不足' })
  await signIn(page, practice, { account: 'center' })
  await page.goto('/#/uniformDistributionOut')
  await page.locator('article').first().click()
  await press(page, '审核')
  await tapTwice(button(page, '确认'), page.getByText('库存不足，继续审核吗？'), 500)
  await answer(page, '库存不足，继续审核吗？', '取消')
  expect(await practice.requests({ m: 'editAndCheck' })).toHaveLength(1)
})

test('a question that appeared late accepts the first tap after its user could read it', async ({
  page,
  practice,
}) => {
  await practice.refuse({ m: 'editAndCheck' }, { errorCode: 'otherCheck', message: '库存不足' })
  await practice.delay({ m: 'editAndCheck' }, 500)
  await signIn(page, practice, { account: 'center' })
  await page.goto('/#/uniformDistributionOut')
  await page.locator('article').first().click()
  await press(page, '审核')
  const place = await middleOf(button(page, '确认'))
  const now = Date.now()
  await page.clock.setFixedTime(now)
  await page.touchscreen.tap(...place)
  await page.clock.setFixedTime(now + 4000)
  const question = page.getByText('库存不足，继续审核吗？')
  await expect(question).toBeVisible()
  // The app checks the screen every 50 ms, and must do so before the clock advances.
  await page.waitForTimeout(200)
  await page.clock.setFixedTime(now + 6000)
  await page.touchscreen.tap(...place)
  await expect(question).toBeHidden()
})

test('a double tap goes back once, and leaving a bill afterwards asks about the unsaved changes', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await openBill(page, '采购入库单')
  await button(page, '搜索品项').click()
  const search = page.locator('.popup-page').first()
  const boxes = await search.locator('.line-cell').locator('xpath=..').getByRole('checkbox').all()
  // Begins with the last box, which has to be scrolled to.
  const places: [number, number][] = []
  for (const box of boxes.slice(0, 3).reverse()) places.push(await middleOf(box))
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

test('going back twice asks about the goods of other warehouses', async ({ page, practice }) => {
  await signIn(page, practice)
  await openBill(page, '采购申请单')
  await button(page, '添加品项').click()
  const houses = page.locator('.popup-page')
  await button(page, '编辑品项').first().click()
  await button(page, '确定').click()
  await button(page, '返回').last().click()
  await expect(houses).toHaveCount(0)

  await button(page, '添加品项').click()
  await button(page, '编辑品项').first().click()
  await pickAmount(page, '胡萝卜', '3')
  await confirmPicked(page)
  await button(page, '编辑品项').first().click()
  await expect(houses).toHaveCount(2)
  await tapTwice(button(page, '返回').last(), button(page, '保存').last(), 600)
  await answer(page, /若已修改/, '取消')
  await expect(lineOf(page, '胡萝卜').last()).toBeVisible()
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

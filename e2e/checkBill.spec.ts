import type { Page } from '@playwright/test'
import type { Practice } from './support/practice'
import { act, answer, button, lineOf, pick, rowOf, scan, scrollTo, swipeAway, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn, submitSignIn } from './support/signIn'

/** Returns one of a line's two fields: the amount in the unit of the books, or in packs. */
const countOf = (page: Page, goods: string, unit: 'books' | 'packs') =>
  lineOf(page, goods)
    .locator('input')
    .nth(unit === 'books' ? 0 : 1)

const cardOf = (page: Page, house: string) => page.locator('article', { hasText: house })

async function open(page: Page, practice: Practice, house: string): Promise<void> {
  await signIn(page, practice)
  await button(page, '盘点单').click()
  await cardOf(page, house).first().click()
  await expect(page.getByText(/^明细：[1-9]/)).toBeVisible()
}

async function search(page: Page, text: string): Promise<void> {
  await page.getByPlaceholder('请输入搜索关键词').fill(text)
  await page.keyboard.press('Enter')
}

async function tickGoods(page: Page, name: string): Promise<void> {
  await search(page, name)
  await expect(page.locator('.picker-row')).toHaveCount(1)
  await page.locator('.picker-row').click()
}

const heldLines = async (practice: Practice) =>
  (await practice.held('checkbills')).bills.at(-1)?.details ?? []

test('counts picked goods, and carries the count through audit and second check', async ({
  page,
  practice,
}) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '盘点单').click()
  await button(page, '添加单据').click()
  await expect(rowOf(page, '盘点仓库')).toContainText('厨房库')
  await button(page, '生成').click()
  await tickGoods(page, '生抽酱油')
  await button(page, '确定').click()
  await expect(page).toHaveURL(/checkBillDetails/)
  const sent = await practice.requests({ verb: 'POST', path: '/checkbills' })
  expect(sent.find(({ path }) => path.endsWith('/checkbills'))?.body).toMatchObject({
    ...{ goodsIdList: ['g4001'], planDTO: null, hasSumBatch: 1, details: [], unCheckZero: false },
  })

  // The books say 1 bottle.
  await type(countOf(page, '生抽酱油', 'books'), '3')
  await type(countOf(page, '生抽酱油', 'packs'), '2')
  await button(page, '添加品项').click()
  await search(page, '生抽')
  await expect(page.getByText('没有更多了')).toBeVisible()
  await expect(page.locator('.picker-row')).toHaveCount(0)
  await tickGoods(page, '蚝油')
  await practice.refuse({ path: '/checkbills/*/details' }, { message: '请稍后再试' })
  await button(page, '确定').click()
  await answer(page, '请稍后再试')
  await button(page, '确定').click()
  await expect(page.getByText('明细：2')).toBeVisible()

  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(await heldLines(practice)).toMatchObject([
    { busUnitAmount: 3, checkUnitAmount: 2, diffAmount: 26 },
    { busUnitAmount: 0, checkUnitAmount: 1, diffAmount: 10 },
  ])

  await lineOf(page, '生抽酱油').getByRole('button', { name: '编辑' }).click()
  await rowOf(page, '盘点原因').click()
  await pick(page, '数量有误')
  await rowOf(page, '生产日期').click()
  await expect(page.getByText('4001-生抽酱油')).toBeVisible()
  await expect(page.getByText('2026-01-05')).toBeVisible()
  await page.goBack()
  expect(await heldLines(practice)).toMatchObject([{ refuseReasonDTO: { name: '数量有误' } }, {}])

  await swipeAway(page, '蚝油')
  await act(page, '审核', '确定要审核该单据吗?')
  await expect(page.getByText('审核成功')).toBeVisible()
  await expect(lineOf(page, '生抽酱油').locator('input')).toHaveCount(0)
  await act(page, '复审', '确定要复审该单据吗?')
  await expect(button(page, '取消复审')).toBeVisible()
  expect(await heldLines(practice)).toHaveLength(1)
})

test('draws only those lines of a long bill that are near the view', async ({ page, practice }) => {
  await open(page, practice, '冷冻库')
  const lines = page.locator('.line-cell')
  await expect(page.getByText('明细：45')).toBeVisible()
  await expect(lines.first()).toBeVisible()
  expect(await lines.count()).toBeLessThan(30)
  await scrollTo(lineOf(page, '东北大米').last())
  expect(await lines.count()).toBeLessThan(30)
})

// iPhones anchor no scroll position. At the end of a bill, as in the short one, they scroll back when it gets shorter.
for (const [bill, house] of [
  ['long', '冷冻库'],
  ['short', '厨房库'],
] as const) {
  test(`the typed count of a ${bill} bill stays in place on an iPhone while the header folds`, async ({
    page,
    practice,
  }) => {
    await page.addInitScript(() => void (CSS.supports = () => false))
    await open(page, practice, house)
    await page.addStyleTag({ content: '* { overflow-anchor: none !important }' })
    const count = page.locator('.line-cell input').nth(2)
    await count.evaluate((input) => {
      input.scrollIntoView({ block: 'center' })
      // Otherwise, the field would scroll itself back into view half a second later, and hide a fault.
      input.scrollIntoView = () => {}
    })
    const place = await count.boundingBox()
    await count.focus()
    await expect(page.locator('.header-card .van-collapse-item__content')).toBeHidden()
    await expect.poll(() => count.boundingBox()).toEqual(place)
  })
}

/** Holds the microphone button while the given words are said. */
async function say(page: Page, voice: string): Promise<void> {
  await page.evaluate((said) => void (window.playedDevices.voice = said), voice)
  // Its page may still be sliding in.
  await button(page, '按住说话').click({ trial: true })
  const hold = button(page, '按住说话')
  // Waits until nothing covers the button.
  await hold.click({ trial: true })
  const box = await hold.boundingBox()
  const browser = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchEnd') =>
    browser.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchStart' ? [{ x: (box?.x ?? 0) + 50, y: (box?.y ?? 0) + 20 }] : [],
    })
  await touch('touchStart')
  await expect(page.getByText('开始录入盘点指令')).toBeVisible()
  await touch('touchEnd')
}

test('counts by scanner, camera, voice and recipes, each on its line', async ({ page, practice }) => {
  test.slow()
  await open(page, practice, '厨房库')
  const soy = '6904001000000'

  // No scanned piece gets lost, even if the sign-in expires during one of the requests.
  await practice.refuse({ m: 'getGoodsByBarCode4Modify' }, { errorCode: '402' })
  await button(page, '红外扫码').click()
  for (const code of [soy, soy]) await scan(page, code)
  await answer(page, '登录超时，请重新登录！')
  await expect(page.locator('.popup-page .line-cell input').first()).toHaveValue('2')
  await scan(page, '6904002000000')
  await expect(page.getByText('无此品项!')).toBeVisible()
  await page.goBack()
  await answer(page, /若已修改/, '取消')
  await button(page, '保存').last().click()
  await expect(countOf(page, '生抽酱油', 'books')).toHaveValue('2')

  await button(page, '扫码').click()
  const read = async (code: string, name: string) => {
    await page.evaluate((next) => void (window.playedDevices.cameraCode = next), code)
    await button(page, name).last().click()
  }
  await read(soy, '扫码')
  await rowOf(page, '数量：').first().click()
  await button(page, '3').click()
  await read('6904002000000', '继续')
  await expect(page.getByText('蚝油')).toBeVisible()
  await button(page, '完成').click()
  await expect(lineOf(page, '蚝油')).toBeVisible()
  await practice.refuse({ path: '/checkbills/*/details' }, { message: '请稍后再试' })
  await button(page, '保存').last().click()
  await answer(page, '请稍后再试')
  await button(page, '保存').last().click()
  await expect(page.getByText('明细：4')).toBeVisible()

  await button(page, '语音盘点').click()
  await say(page, '三黄鸡 2，三黄鸡 3')
  await expect(page.getByText('成功盘点三黄鸡2千克')).toBeVisible()
  await say(page, '火龙果 5')
  await expect(page.getByText('当前仓库无此品项!')).toBeVisible()
  await button(page, '返回').last().click()

  await button(page, '按BOM盘点').click()
  await page.locator('.picker-row', { hasText: '大白菜' }).click()
  await button(page, '2').click()
  await button(page, '确定').click()
  await expect(page.getByText('明细：6')).toBeVisible()
  await button(page, '查看BOM').click()
  await expect(page.getByText('大白菜（标准）')).toBeVisible()
  await page.goBack()

  await act(page, '审核', '确定要审核该单据吗?')
  await expect(page.getByText('审核成功')).toBeVisible()
  expect(await heldLines(practice)).toMatchObject([
    { goodsDTO: { name: '上海青' } },
    { goodsDTO: { name: '生抽酱油' }, busUnitAmount: 3, checkUnitAmount: 13, diffAmount: 158 },
    { goodsDTO: { name: '三黄鸡' }, checkUnitAmount: 5, diffAmount: 4 },
    { goodsDTO: { name: '蚝油' }, busUnitAmount: 1, checkUnitAmount: 1, diffAmount: 11 },
    { goodsDTO: { name: '西红柿' }, checkUnitAmount: 0.1, diffAmount: -3 },
    { goodsDTO: { name: '猪五花肉' }, checkUnitAmount: 0.4, diffAmount: -0.6 },
  ])
})

test('counts by plan, also on the scale, and adds scanned goods where batches are counted separately', async ({
  page,
  practice,
}) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '盘点单').click()
  await button(page, '添加单据').click()
  await rowOf(page, '盘点方案').click()
  await pick(page, '每日必盘')
  await button(page, '生成').click()
  await expect(page.getByText('明细：5')).toBeVisible()
  await expect(button(page, '添加品项')).toBeHidden()
  await act(page, '下发称重', '确定要下发称重吗?')
  await expect(page.getByText('下发称重成功')).toBeVisible()
  await expect(page.locator('.line-cell input')).toHaveCount(0)
  await practice.change({ resource: 'checkbills', bill: { weightState: 3 }, line: { isWeightSign: true } })
  await page.reload()
  await expect(page.getByText('已称重')).toBeVisible()
  await expect(page.locator('.line-cell input')).toHaveCount(0)

  await button(page, '返回').click()
  await answer(page, /若已修改/)
  await cardOf(page, '冷冻库').first().click()
  await button(page, '搜索品项').click()
  const label = (batch: string) => `6901101000000${'5'}${batch}20260105`
  await scan(page, label('0109'))
  await expect(page.getByText('追加成功！')).toBeVisible()
  await expect(page.locator('.popup-page .line-cell')).toHaveCount(1)
  await button(page, '保存').last().click()
  await expect(page.getByText('明细：46')).toBeVisible()
})

test('never accepts more than the books say, if a customer wants it so', async ({ page, practice }) => {
  await practice.settings({
    systemParams: { customVersion: 'ED_BIRCH' },
    rights: { 'shopCheckBill.showUnit2column': true },
  })
  await submitSignIn(page, practice)
  await button(page, '盘点单').click()
  await expect(cardOf(page, '厨房库')).toContainText('数量合计')
  const houseDTO = { id: 's01h1', name: '厨房库', hasCheckAmount: '1' }
  await practice.change({
    resource: 'checkbills',
    bill: { houseDTO, planId: 'p1' },
    line: { accountAmount: 2 },
  })
  await cardOf(page, '厨房库').click()
  await expect(lineOf(page, '生抽酱油')).toContainText('单位2')
  const bottles = countOf(page, '生抽酱油', 'books')
  await type(bottles, '3')
  await expect(page.getByText('实盘数量不可大于理论账存数量!')).toBeVisible()
  await expect(bottles).toBeFocused()
  await button(page, '语音盘点').click()
  await expect(button(page, '按住说话')).toBeVisible()
  await button(page, '返回').last().click()
  await type(bottles, '2')
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(await heldLines(practice)).toMatchObject([{}, { busUnitAmount: 2, diffAmount: 0 }, {}])
})

test('keeps a refused count in view until it is corrected', async ({ page, practice }) => {
  await practice.settings({ systemParams: { customVersion: 'ED_BIRCH' } })
  await submitSignIn(page, practice)
  await button(page, '盘点单').click()
  await expect(cardOf(page, '厨房库')).toBeVisible()
  const [line] = await heldLines(practice)
  const details = Array.from({ length: 45 }, (_, index) => ({
    ...line,
    id: `line${index}`,
    accountAmount: 2,
  }))
  const houseDTO = { id: 's01h1', name: '厨房库', hasCheckAmount: '1' }
  await practice.change({ resource: 'checkbills', bill: { houseDTO, details } })
  await cardOf(page, '厨房库').click()

  const count = page.locator('.line-cell input:enabled').first()
  await count.fill('3')
  await page.mouse.move(180, 400)
  for (let turn = 0; turn < 8; turn++) {
    await page.mouse.wheel(0, 1500)
    await page.waitForTimeout(50)
  }
  await button(page, '保存').click()
  await expect(page.getByText('实盘数量不可大于理论账存数量!')).toBeVisible()
  await expect(page.locator('.line-cell input:focus')).toHaveValue('3')
  await type(page.locator('.line-cell input:focus'), '2')
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
})

test('finds the plan for a warehouse and a date by itself, if there is one', async ({ page, practice }) => {
  await practice.settings({ rights: { 'shopCheckBill.defaultPlan': true } })
  await signIn(page, practice)
  await button(page, '盘点单').click()
  await button(page, '添加单据').click()
  await expect(rowOf(page, '盘点方案')).toContainText('每日必盘')
  await practice.refuse({ path: '/checkplans' }, { message: '请稍后再试' })
  await rowOf(page, '盘点仓库').click()
  await pick(page, '干货库')
  await answer(page, '请稍后再试')
  await expect(rowOf(page, '盘点方案')).toContainText('请选择')

  await rowOf(page, '机构').click()
  await pick(page, '北站店')
  await answer(page, '更换机构清空仓库，是否确认修改?')
  await expect(rowOf(page, '盘点仓库')).toContainText('厨房库')
  await expect(rowOf(page, '盘点方案')).toContainText('每日必盘')
  await rowOf(page, '盘点方式').click()
  await pick(page, '分批')
  await button(page, '生成').click()
  await expect(page.getByText('明细：10')).toBeVisible()
})

import type { Page } from '@playwright/test'
import { act, amountOf, answer, button, lineOf, pick, rowOf, swipeAway, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const pickerRow = (page: Page, goods: string) => page.locator('.picker-row', { hasText: goods })

/** Closes the topmost page with one of its buttons, and waits until it is gone. */
async function close(page: Page, name: string): Promise<void> {
  const pages = page.locator('.popup-page')
  const count = await pages.count()
  await button(page, name).last().click()
  await expect(pages).toHaveCount(count - 1)
}

async function openMaterials(page: Page, goods: string): Promise<void> {
  await lineOf(page, goods).last().getByText('查看BOM明细>').click()
  await expect(page.getByText(`成品品项：${goods}`)).toBeVisible()
}

async function chooseUnit(page: Page, goods: string, from: string, to: string): Promise<void> {
  await lineOf(page, goods).getByRole('button', { name: from }).click()
  await page.locator('.van-action-sheet').getByText(to, { exact: true }).click()
  await expect(page.locator('.van-action-sheet')).toBeHidden()
}

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

interface Sent {
  finishDetailAdd: object[] | null
  finishDetailMdf: object[] | null
  finishDetailDel: object[] | null
  bomDetailAdd: object[] | null
  bomDetailMdf: object[] | null
  bomDetailDel: object[] | null
}

const lastSent = async (practice: Practice, match: object): Promise<Sent> =>
  (await practice.requests({ path: '/carBill', ...match })).at(-1)?.body as Sent

test('books finished goods with their materials, from the recipe to the audit', async ({
  page,
  practice,
}) => {
  test.slow()
  await practice.settings({ rights: { 'carBill.sysCarBillChangeAmount': true } })
  await signIn(page, practice)
  await button(page, '加工单').click()
  await button(page, '添加单据').click()

  await button(page, '添加品项').click()
  await expect(page.getByText('请选择成品仓库！')).toBeVisible()
  for (const [label, house] of [
    ['成品仓库', '厨房库'],
    ['材料仓库', '干货库'],
  ] as const) {
    await rowOf(page, label).click()
    await pick(page, house)
    await expect(rowOf(page, label)).toContainText(house)
  }

  // The second recipe makes boxes, the first one buckets.
  await button(page, '添加品项').click()
  await pickerRow(page, '豆瓣酱').click()
  await button(page, '6').click()
  await page.locator('.item-number-keyboard-pro').getByText('小锅熬制').click()
  await page.getByText('大锅熬制').click()
  await expect(pickerRow(page, '豆瓣酱')).toContainText('箱')
  await pickerRow(page, '冻鸡腿').click()
  await button(page, '5').click()
  await close(page, '确定')
  await expect(amountOf(page, '豆瓣酱')).toHaveValue('6')

  await chooseUnit(page, '冻鸡腿', '千克', '箱')
  await expect(amountOf(page, '冻鸡腿')).toHaveValue('0.5')

  await openMaterials(page, '豆瓣酱')
  await expect(lineOf(page, '干辣椒')).toContainText('金额：￥604.8')
  await chooseUnit(page, '干辣椒', '千克', '克')
  await expect(amountOf(page, '干辣椒')).toHaveValue('16800')
  await type(amountOf(page, '食用盐'), '7')
  await button(page, '添加品项').last().click()
  await pickerRow(page, '胡萝卜').click()
  await button(page, '2').click()
  await close(page, '确定')
  await close(page, '保存')

  await act(page, '生成单据', '确定生成单据吗?')
  await expect(page).toHaveURL(/carBillDetails/)
  await expect(page.getByText('明细：2')).toBeVisible()
  const made = await lastSent(practice, { verb: 'POST' })
  expect(made.finishDetailAdd).toMatchObject([
    { factCount: 6, price: 90, factMoney: 540, taxInMoney: 70.2 },
    { factCount: 0.5, price: 145, factMoney: 72.5 },
  ])
  expect(made.bomDetailAdd).toMatchObject([
    { factCount: 16800, theoryCount: 16800, crude: 2800 },
    { factCount: 7, theoryCount: 6 },
    { factCount: 2 },
    { factCount: 7, theoryCount: 7, crude: 14 },
  ])

  // A new amount updates the materials, also in another unit, and they are saved with it.
  await type(amountOf(page, '豆瓣酱'), '5')
  await openMaterials(page, '豆瓣酱')
  await expect(amountOf(page, '干辣椒')).toHaveValue('14000')
  await expect(lineOf(page, '干辣椒')).toContainText('金额：￥504')
  await swipeAway(page, '胡萝卜')
  await close(page, '保存')
  await openMaterials(page, '冻鸡腿')
  await type(amountOf(page, '三黄鸡'), '8')
  await close(page, '保存')
  await succeed(page, '下发称重', '确定要下发称重吗?', '下发称重成功')
  const weighed = await lastSent(practice, { m: 'weighBill' })
  expect(weighed.finishDetailMdf).toMatchObject([{ factCount: 5 }])
  expect(weighed.bomDetailMdf).toMatchObject([{ factCount: 14000 }, { factCount: 5 }, { factCount: 8 }])
  expect(weighed.bomDetailDel).toMatchObject([{ goodsDTO: { name: '胡萝卜' } }])
  await expect(lineOf(page, '豆瓣酱').locator('input')).toHaveCount(0)

  await succeed(page, '取消称重', '确定要取消称重吗?', '取消称重成功')
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await expect(lineOf(page, '豆瓣酱')).toContainText('金额：￥516.5')

  // Viewing the cost price doesn't change it.
  await lineOf(page, '豆瓣酱').getByRole('button', { name: '查看', exact: true }).click()
  await expect(rowOf(page, '单价')).toContainText('103.3')
  await close(page, '确定')
  await succeed(page, '反审', '确定要反审该单据吗?', '反审成功')
  expect(await lastSent(practice, { m: 'unCheck' })).toMatchObject({
    finishDetailMdf: null,
    bomDetailMdf: null,
  })
  await openMaterials(page, '冻鸡腿')
  await expect(amountOf(page, '三黄鸡')).toHaveValue('8')
})

test('keeps edits through a refused audit, and renews the materials of goods that are removed and added again', async ({
  page,
  practice,
}) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '加工单').click()
  await page.locator('article').first().click()

  // The search keeps changes in the materials of its lines.
  await button(page, '搜索品项').click()
  await page.getByPlaceholder('请输入搜索关键词').fill('豆瓣')
  await openMaterials(page, '豆瓣酱')
  await type(amountOf(page, '食用盐'), '9')
  await close(page, '保存')
  await close(page, '保存')

  await practice.refuse({ m: 'editAndCheck' }, { message: '食用盐库存不足', errorCode: '1' })
  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '食用盐库存不足')
  await openMaterials(page, '豆瓣酱')
  await expect(amountOf(page, '食用盐')).toHaveValue('9')
  await close(page, '返回')

  // The recipe can't be edited, but the page's buttons still work.
  await openMaterials(page, '生抽酱油')
  await expect(lineOf(page, '食用盐').locator('input')).toHaveCount(0)
  await close(page, '返回')

  await swipeAway(page, '豆瓣酱')
  await button(page, '添加品项').click()
  await expect(pickerRow(page, '豆瓣酱')).toContainText('0')
  await pickerRow(page, '豆瓣酱').click()
  await button(page, '3').click()
  await close(page, '确定')
  await succeed(page, '保存', '确定要保存该单据吗?', '保存成功')
  const saved = await lastSent(practice, { m: 'modifyBill' })
  expect(saved.finishDetailMdf).toMatchObject([{ factCount: 3, factMoney: 45 }])
  expect([saved.bomDetailAdd?.length, saved.bomDetailDel?.length]).toEqual([3, 3])

  // Products need at least one material; removed ones don't count.
  await openMaterials(page, '豆瓣酱')
  await expect(page.locator('.popup-page .line-cell')).toHaveCount(3)
  for (const goods of ['干辣椒', '大豆油', '食用盐']) await type(amountOf(page, goods), '0')
  await close(page, '保存')
  await act(page, '保存', '确定要保存该单据吗?')
  await answer(page, /^成品【豆瓣酱】至少含一条实际数量大于零的材料\s*$/, '取消')
  await swipeAway(page, '豆瓣酱')
  await succeed(page, '保存', '确定要保存该单据吗?', '保存成功')
  await expect(page.getByText('明细：1')).toBeVisible()
})

import type { Page } from '@playwright/test'
import type { Practice } from './support/practice'
import { act, answer, button, lineOf, pick, rowOf, swipeAway, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

/** The fields of a line: what is there in the unit of the books, and in the one that packs are counted in. */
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

test('draws a long bill a few lines at a time', async ({ page, practice }) => {
  await open(page, practice, '冷冻库')
  const lines = page.locator('.line-cell')
  await expect(lines).toHaveCount(20)
  const names = () => lines.locator('.name').allTextContents()
  const [first = ''] = await names()
  const scroll = async (by: number, until: string) => {
    await expect(async () => {
      await page.mouse.move(180, 400)
      await page.mouse.wheel(0, by)
      expect(await names()).toContain(until)
    }).toPass()
  }
  await scroll(1500, '东北大米')
  await expect(page.getByText('加载中...')).toBeHidden()
  await expect(lines).toHaveCount(20)
  await scroll(-1500, first)
})

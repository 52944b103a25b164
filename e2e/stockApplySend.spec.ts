import type { Page } from '@playwright/test'
import { answer, button, closeAlert, loseAnswer, pick, rowOf, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

/** Finds a line by its goods. Only the potatoes have more than one. */
const lineOf = (page: Page, goods: string) => page.locator('.ticked-cell', { hasText: goods })
const tick = (page: Page, goods: string) => lineOf(page, goods).getByRole('checkbox').click()

const heldOf = async (practice: Practice, field: string) =>
  (await practice.held('appliedGoods')).bills.flatMap(({ details }) => details.map((line) => line[field]))

/** Returns the names of the suppliers in the stored lines. */
const suppliersIn = async (practice: Practice) =>
  (await heldOf(practice, 'supplierDTO')).map((supplier) => (supplier as { name?: string } | undefined)?.name)

async function openLines(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice, { account: 'center' })
  await page.goto('/#/stockApplySend')
  await expect(page.locator('article')).toHaveCount(2)
  await button(page, '分派').click()
  await expect(page.getByText('请选择一条记录！')).toBeVisible()
  await page.getByRole('checkbox', { name: '全选' }).click()
  await button(page, '分派').click()
  await expect(page.locator('.ticked-cell')).toHaveCount(4)
}

test('gives requisitions their suppliers one by one, together and by default', async ({ page, practice }) => {
  await openLines(page, practice)

  // Rice has no usual supplier, and the user hears so before anything is sent.
  for (const goods of ['三黄鸡', '东北大米']) await tick(page, goods)
  await button(page, '更多').click()
  await page.getByText('获取默认供货商').click()
  await expect(lineOf(page, '三黄鸡')).toContainText('海利水产行')
  await expect(page.getByText('获取默认供货商成功!')).toBeHidden()
  await button(page, '保存').click()
  await closeAlert(page, '品项:东北大米与仓库:干调库， 无有效供货商, 保存失败！')
  await lineOf(page, '东北大米').getByRole('button', { name: '供货商：' }).click()
  await pick(page, '丰源粮油')
  await expect(lineOf(page, '东北大米')).toContainText('丰源粮油')

  // Lines hidden by a filter are saved too.
  await type(lineOf(page, '东北大米').locator('input'), '80')
  await button(page, '筛选').click()
  await rowOf(page, '品项').click()
  await pick(page, '土豆')
  await button(page, '确定').click()
  await expect(page.locator('.ticked-cell')).toHaveCount(2)
  await page.getByRole('checkbox', { name: '全选' }).click()
  await button(page, '批量设置').click()
  await pick(page, '百味调料商行')
  await answer(page, '确定要保存吗?')
  await closeAlert(page, '保存成功')
  await expect(page.locator('.ticked-cell')).toHaveCount(4)
  expect((await suppliersIn(practice)).slice(0, 4)).toEqual([
    '百味调料商行',
    '海利水产行',
    '百味调料商行',
    '丰源粮油',
  ])
  expect((await heldOf(practice, 'waitAmount')).slice(0, 4)).toEqual([40, 20, 15, 80])
})

test('keeps the price of each line when several goods get the same supplier', async ({ page, practice }) => {
  await openLines(page, practice)
  const before = await heldOf(practice, 'priceWithTax')
  for (const goods of ['三黄鸡', '东北大米']) await tick(page, goods)
  await button(page, '批量设置').click()
  await pick(page, '青禾蔬菜合作社')
  await answer(page, '确定要保存吗?')
  await closeAlert(page, '保存成功')
  expect(await heldOf(practice, 'priceWithTax')).toEqual(before)
  expect((await suppliersIn(practice)).slice(0, 4)).toEqual(Array(4).fill('青禾蔬菜合作社'))
})

test('saves before it asks, and dispatches once', async ({ page, practice }) => {
  await openLines(page, practice)
  const [potatoes] = await lineOf(page, '土豆').all()
  if (!potatoes) throw new Error('no potatoes')
  await potatoes.getByRole('checkbox').click()
  await type(potatoes.locator('input'), '30')
  await button(page, '分派').click()
  await answer(page, '确定要分派吗?', '取消')
  expect((await heldOf(practice, 'waitAmount'))[0]).toBe(30)
  expect((await heldOf(practice, 'sentAmount'))[0]).toBe(0)

  await loseAnswer(page, 'PUT', /m=assignRight/)
  await button(page, '分派').click()
  await answer(page, '确定要分派吗?')
  await closeAlert(page, '请求失败！')
  // Ten are left, and must be ticked again.
  await expect(potatoes.locator('input')).toHaveValue('10')
  await button(page, '分派').click()
  await expect(page.getByText('请选择品项！')).toBeVisible()
  expect((await heldOf(practice, 'sentAmount'))[0]).toBe(30)

  await potatoes.getByRole('checkbox').click()
  await button(page, '不分派').click()
  await answer(page, '确定要放弃分派吗?')
  await closeAlert(page, '放弃分派成功')
  await expect(page.locator('.ticked-cell')).toHaveCount(3)
})

test('starts a search at its first hit, and keeps its place in the list after a save', async ({
  page,
  practice,
}) => {
  await openLines(page, practice)
  const list = page.locator('.dispatch-lines .lo-app-container')
  const scroll = () => list.evaluate((element) => element.scrollTo(0, 50))
  const placeIn = () => list.evaluate(({ scrollTop }) => scrollTop)
  await scroll()
  await page.getByPlaceholder('请输入搜索关键词').fill('土豆')
  await page.getByPlaceholder('请输入搜索关键词').press('Enter')
  await expect(page.locator('.ticked-cell')).toHaveCount(2)
  await expect.poll(placeIn).toBe(0)

  await type(page.locator('.ticked-cell input').first(), '7')
  await scroll()
  await button(page, '保存').click()
  await answer(page, '确定要保存吗?')
  await closeAlert(page, '保存成功')
  expect(await placeIn()).toBe(50)
})

test("neither overwrites nor dispatches a colleague's changes", async ({ page, practice }) => {
  await page.clock.install()
  await openLines(page, practice)
  const newest = (await practice.held('appliedGoods')).bills.at(-1)
  await page.goto(`/#/stockApplySendDetails?orderIds=${newest?.id}`)
  await expect(page.locator('.ticked-cell')).toHaveCount(1)
  await page.locator('.ticked-cell').getByRole('checkbox').click()
  await practice.change({ resource: 'appliedGoods', line: { waitAmount: 3 } })
  await button(page, '分派').click()
  await closeAlert(page, '单据状态已改变，请核对后再操作')
  await expect(page.locator('.ticked-cell input')).toHaveValue('3')
  expect((await heldOf(practice, 'waitAmount')).at(-1)).toBe(3)

  // Changes made while the question was open, or after it was declined, aren't dispatched either.
  const figure = page.locator('.ticked-cell input')
  const colleagueSets = (waitAmount: number) =>
    practice.change({ resource: 'appliedGoods', line: { waitAmount } })
  await type(figure, '5')
  await button(page, '分派').click()
  await expect(page.getByText('确定要分派吗?')).toBeVisible()
  await colleagueSets(4)
  await answer(page, '确定要分派吗?')
  await closeAlert(page, '单据状态已改变，请核对后再操作')
  await expect(figure).toHaveValue('4')
  await type(figure, '6')
  await button(page, '分派').click()
  await answer(page, '确定要分派吗?', '取消')
  await colleagueSets(2)
  await page.clock.fastForward('01:00')
  await button(page, '保存').click()
  await answer(page, '确定要保存吗?')
  await closeAlert(page, '保存成功')
  await expect(figure).toHaveValue('2')

  await page.locator('.ticked-cell').getByRole('checkbox').click()
  await button(page, '分派').click()
  await answer(page, '确定要分派吗?')
  await closeAlert(page, '分派成功')
  expect((await heldOf(practice, 'sentAmount')).at(-1)).toBe(2)
})

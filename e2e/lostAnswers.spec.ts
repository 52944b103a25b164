import { act, amountOf, answer, button, lineOf, loseAnswer, pick, rowOf, type } from './support/bill'
import { openTransfer, openTransfers } from './support/centreTransfers'
import { expect, test } from './support/practice'
import { enterPassword, signIn } from './support/signIn'

const saved = { verb: 'PUT', path: '/centerInside4cld/' } as const
const bill = /\/centerInside4cld\//

test('creates a new bill once, although the response is lost', async ({ page, practice }) => {
  await openTransfers(page, practice)
  await button(page, '添加单据').click()
  for (const [label, house] of [
    ['出库仓库', '干调库'],
    ['入库仓库', '蔬菜库'],
  ] as const) {
    await page.getByText(label, { exact: true }).click()
    await pick(page, house)
  }
  await button(page, '添加品项').click()
  await page.getByText('上海青').click()
  await button(page, '5').click()
  await button(page, '确定').click()

  await loseAnswer(page, 'POST', /\/centerInside4cld\?/)
  await act(page, '生成单据', '确定生成单据吗?')
  await answer(page, '请求失败！')
  await act(page, '生成单据', '确定生成单据吗?')
  await expect(page).toHaveURL(/centerInside4cldDetails\?orderId=/)
  await expect(amountOf(page, '上海青')).toHaveValue('5')
  await page.goBack()
  await expect(page.locator('article')).toHaveCount(5)
})

test('stores nothing in a bill that has been audited meanwhile, and says so', async ({ page, practice }) => {
  await openTransfer(page, practice)
  await type(amountOf(page, '土豆'), '7')
  await loseAnswer(page, 'PUT', bill)
  await act(page, '保存', '确定要保存该单据吗？')
  await answer(page, '请求失败！')
  await type(amountOf(page, '土豆'), '9')
  await practice.change({ resource: 'centerInside4cld', bill: { billStateFlag: '3' } })

  await button(page, '保存').click()
  await answer(page, '以下修改无法保存：\n土豆')
  await expect(page.getByText('已审核')).toBeVisible()
  await expect(lineOf(page, '土豆')).toContainText('数量：7')
  expect(await practice.requests(saved)).toHaveLength(1)
})

test('opens the list if the bill is gone, although its deletion was never confirmed', async ({
  page,
  practice,
}) => {
  await openTransfer(page, practice)
  await loseAnswer(page, 'DELETE', bill)
  const remove = page.locator('.bill-btn').getByRole('button', { name: '删除' })
  await remove.click()
  await answer(page, '确定要删除该单据吗?')
  await answer(page, '请求失败！')
  await remove.click()
  await answer(page, '单据不存在或已被删除')
  await expect(page.locator('article')).toHaveCount(3)
})

test('returns to the open bill after the sign-in has expired', async ({ page, practice }) => {
  await openTransfer(page, practice)
  await type(amountOf(page, '土豆'), '7')
  await practice.refuse(saved, { errorCode: '402' })
  await act(page, '保存', '确定要保存该单据吗？')
  await answer(page, '登录超时，请重新登录！')
  await enterPassword(page)
  await expect(amountOf(page, '土豆')).toHaveValue('7')
  await act(page, '保存', '确定要保存该单据吗？')
  await expect(page.getByText('保存成功')).toBeVisible()
  await page.goBack()
  await expect(page.locator('article')).toHaveCount(4)
})

test('keeps a choice made in a popup over a bill after the sign-in has expired', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await button(page, '加工单').click()
  await page.locator('article').first().click()
  await rowOf(page, '单据类型').click()
  await expect(page.getByPlaceholder('请输入搜索关键词')).toBeVisible()
  await practice.refuse({ path: '/businessTypes' }, { errorCode: '402' })
  await page.getByPlaceholder('请输入搜索关键词').fill('日常')
  await page.keyboard.press('Enter')
  await answer(page, '登录超时，请重新登录！')
  await pick(page, '日常')
  await expect(rowOf(page, '单据类型')).toContainText('日常')

  await lineOf(page, '豆瓣酱').getByLabel('编辑').click()
  await page.getByPlaceholder('请输入备注').fill('加急')
  await practice.refuse({ m: 'getTeamList' }, { errorCode: '402' })
  await rowOf(page, '加工班组').click()
  await answer(page, '登录超时，请重新登录！')
  await button(page, '保存').last().click()
  await lineOf(page, '豆瓣酱').getByLabel('编辑').click()
  await expect(page.getByPlaceholder('请输入备注')).toHaveValue('加急')
  await expect(rowOf(page, '单据类型')).toContainText('日常')
})

import { amountOf, button, lineOf, rowOf, scan } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'
import { compose } from './support/typing'

test('text from an input method is kept, even if the field is left while composing', async ({ page }) => {
  await page.goto('/src/gallery/?section=Fields')
  const name = page.getByLabel('品项名称')
  const values = page.locator('output').first()
  await name.tap()
  await page.keyboard.press('End')
  await compose(page, "ji'jian", '急件')
  await expect(values).toContainText('番茄急件')

  await compose(page, 'hong')
  await page.getByLabel('说明').tap()
  await expect(name).toHaveValue('番茄急件hong')
  await expect(values).toContainText('番茄急件hong')

  // Text that is too long is cut to the field's limit.
  await compose(page, "ji'jian", '急件'.repeat(40))
  await expect(page.getByLabel('说明')).toHaveValue(/^.{60}$/)

  await name.tap()
  await compose(page, 'e', 'é')
  await expect(name).toHaveValue('番茄急件hong')
})

test('a field at the end of a page stays in view above the keyboard', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '采购入库单').click()
  await page.locator('article').first().click()
  await lineOf(page, '上海青').getByRole('button', { name: '编辑' }).click()
  await page.setViewportSize({ width: 375, height: 400 })
  const note = rowOf(page, '备注').last().locator('textarea, input')
  await note.focus()
  await expect(note).toBeInViewport({ ratio: 1 })
})

test('names keep their width while an amount is typed, so that the input stays in place', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await button(page, '采购入库单').click()
  await page.locator('article').first().click()
  const line = lineOf(page, '土豆')
  const widthOfName = async () => (await line.locator('.name').boundingBox())?.width
  const width = await widthOfName()
  await amountOf(page, '土豆').focus()
  await expect(line.getByRole('button', { name: '编辑' })).toBeHidden()
  expect(await widthOfName()).toBe(width)
})

test('a scanned code goes into texts and searches, but never into an amount', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '采购入库单').click()
  await page.locator('article').first().click()
  const number = rowOf(page, '手工单号').locator('input')
  await number.focus()
  await scan(page, '6901101000000')
  await expect(number).toHaveValue('6901101000000')

  const amount = amountOf(page, '土豆')
  const before = await amount.inputValue()
  await amount.focus()
  await scan(page, '6901101000000')
  await expect(page.getByText('正在输入，刚才的扫码无效')).toBeVisible()
  await expect(amount).toHaveValue(before)
  await amount.blur()

  await button(page, '搜索品项').click()
  const search = page.getByPlaceholder('请输入搜索关键词').last()
  await search.focus()
  await scan(page, '1101')
  await expect(search).toHaveValue('1101')
  // The enter key after the code starts the search, and the phone's keyboard closes.
  await expect(search).not.toBeFocused()
  await expect(page.locator('.van-popup .line-cell')).toHaveText([/土豆/])
  // The next code replaces it.
  await search.click()
  await scan(page, '1102')
  await expect(search).toHaveValue('1102')
})

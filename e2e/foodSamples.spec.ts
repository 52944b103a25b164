import type { Page } from '@playwright/test'
import { act, button, pick, rowOf, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

const printed = (page: Page) => page.evaluate(() => window.playedDevices.printer.labels)

async function choose(page: Page, label: string, entry: string): Promise<void> {
  await rowOf(page, label).click()
  await pick(page, entry)
}

test('keeps a sample of a dish, with its photo and its label', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '菜品留样').click()
  await expect(page.locator('.card').first()).toContainText('未处理')
  await button(page, '添加留样').click()
  await expect(rowOf(page, '机构名称')).toContainText('梧桐路店')
  await button(page, '保存').click()
  await expect(page.getByText('请选择餐别！')).toBeVisible()

  await choose(page, '餐别', '午餐')
  await choose(page, '菜品名称', '红烧肉')
  await choose(page, '厨师', '吴敏')
  await type(rowOf(page, '留样重量(克)').locator('input'), '130')
  await button(page, '添加图片').click()
  await page.getByText('拍摄').click()
  await expect(button(page, '删除')).toBeVisible()
  await act(page, '保存', '确定生成单据吗?')
  await expect(page).toHaveURL(/foodSamplesDetails/)
  await expect(rowOf(page, '留样员')).toContainText('王芳')
  await expect(page.locator('.tile img')).toHaveAttribute('src', /^data:image/)

  // Replaces the stored photo, then deletes the new one too.
  for (const source of ['拍摄', undefined]) {
    await page.locator('.tile').getByRole('button', { name: '删除' }).click()
    if (!source) continue
    await button(page, '添加图片').click()
    await page.getByText(source).click()
  }
  await act(page, '打印', '打印留样将先保存该单据，是否打印?')
  await expect(page.getByText('打印成功')).toBeVisible()
  await expect(button(page, '添加图片')).toBeVisible()
  const [label] = await printed(page)
  expect(label).toMatchObject({
    itemName: '品名:红烧肉',
    itemChef: '厨师:吴敏',
    foodResidueMember: '留样员:王芳',
  })
  expect(label?.barmsg).toMatch(/^http:\/\/localhost:\d+\/ewmapi\/bill\d+\/foodSampleInfo$/)

  await act(page, '处理', '确定生成留样吗?')
  await expect(page.getByText('处理成功')).toBeVisible()
  await expect(rowOf(page, '留样重量(克)').locator('input')).toBeDisabled()
  await page.evaluate(() => (window.playedDevices.printer.hasPaper = false))
  await act(page, '打印', '确定打印留样吗？')
  await expect(page.getByText('打印失败!')).toBeVisible()
  expect(await printed(page)).toHaveLength(1)

  await act(page, '取消处理', '确定要取消处理该留样吗?')
  await expect(page.getByText('取消处理成功')).toBeVisible()
  await page.locator('.lo-header').getByRole('button').first().click()
  await expect(page.locator('.card')).toHaveCount(3)
  await page.locator('.card', { hasText: '吴敏' }).click()
  await act(page, '删除', '确定要删除该留样吗?')
  await expect(page.locator('.card')).toHaveCount(2)
})

test('keeps the later photo of a slow camera that was opened twice', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '菜品留样').click()
  await page.locator('.card').first().click()
  await page.evaluate(() => {
    const isReady = new Promise((resolve) => document.addEventListener('ready', resolve))
    let count = 0
    const getPicture = (shot = `shot${++count}`) => isReady.then(() => shot)
    window.deviceShell.camera = { getPicture: () => getPicture() }
  })
  for (let shot = 0; shot < 2; shot++) {
    await button(page, '添加图片').click()
    await page.getByText('拍摄').click()
    await expect(page.getByText('拍摄')).toBeHidden()
  }
  await page.evaluate(() => document.dispatchEvent(new Event('ready')))
  await expect(button(page, '添加图片')).toBeHidden()
  await act(page, '保存', '确定生成单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  const [sent] = await practice.requests({ m: 'modify' })
  expect(sent?.body).toMatchObject({ base64Str: expect.stringMatching(/shot2$/) })
})

test('prints one label, however slow the printer is', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '菜品留样').click()
  await page.locator('.card').first().click()
  await page.evaluate(() => {
    const { printer } = window.deviceShell
    if (!printer) return
    const { print } = printer
    printer.print = async (label) => {
      document.title = 'printing'
      await new Promise((resolve) => document.addEventListener('paper', resolve))
      await print(label)
    }
  })
  const question = page.getByText('打印留样将先保存该单据，是否打印?')
  const place = await button(page, '打印').boundingBox()
  await button(page, '打印').click()
  await button(page, '确认').click()
  await expect(page).toHaveTitle('printing')
  await page.touchscreen.tap((place?.x ?? 0) + 10, (place?.y ?? 0) + 10)
  await page.evaluate(() => document.dispatchEvent(new Event('paper')))
  await expect(page.getByText('打印成功')).toBeVisible()
  await expect(question).toBeHidden()
  expect(await printed(page)).toHaveLength(1)

  // Going back doesn't wait for the printer.
  await page.evaluate(() => (document.title = ''))
  await act(page, '打印', '打印留样将先保存该单据，是否打印?')
  await expect(page).toHaveTitle('printing')
  await page.goBack()
  await page.locator('.card').last().click({ timeout: 15_000 })
  await expect(page).toHaveURL(/foodSamplesDetails/)
})

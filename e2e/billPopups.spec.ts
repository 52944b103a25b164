import type { Page } from '@playwright/test'
import { answer, button } from './support/bill'
import { openSection } from './support/gallery'
import { expect, test } from './support/practice'

const open = (page: Page, name: string) => page.locator('.van-cell').getByText(name, { exact: true }).click()
const log = (page: Page) => page.locator('output').first()

test('asks for a text before an action', async ({ page }) => {
  await openSection(page, 'BillPopups')
  const text = page.locator('.van-popup textarea')

  await open(page, '拒绝理由')
  await button(page, '确定').click()
  await expect(page.getByText('拒绝理由不能为空!')).toBeVisible()
  await text.fill('数量有误')
  await page.goBack()
  await answer(page, /是否关闭页面/)
  await expect(text).toHaveCount(0)

  await open(page, '拒绝理由')
  await expect(text).toHaveValue('')
  await page.setViewportSize({ width: 320, height: 250 })
  await text.fill('数量有误，请核对后再提交。'.repeat(12))
  await expect(button(page, '确定')).toBeInViewport({ ratio: 1 })
  await text.fill(' ')
  await expect(page.locator('.van-toast')).toBeHidden()
  await button(page, '确定').click()
  await expect(log(page)).toHaveText('{ "refuseReason": " " }')

  await open(page, '常订方案')
  await expect(text).toHaveValue(/^城南店\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)
})

test('shows a page without a slide if the phone is set to reduce motion', async ({ page }) => {
  await openSection(page, 'BillPopups')
  const start = page.evaluate(
    () =>
      new Promise((resolve) => {
        const watcher = new MutationObserver(() => {
          const popup = document.querySelector('.popup-page')
          if (popup) resolve(popup.getBoundingClientRect().left)
        })
        watcher.observe(document.body, { childList: true, subtree: true })
      }),
  )
  await open(page, '供货商评价')
  expect(await start).toBe(0)
})

test('offers the tax rates after a first request for them failed', async ({ page, practice }) => {
  await openSection(page, 'BillPopups')
  await practice.refuse({ path: '/systemParams/taxes' }, { message: '税率读取失败' })
  await open(page, '税率')
  await expect(page.getByText('税率读取失败')).toBeVisible()
  await button(page, '确认').click()

  await open(page, '税率')
  await page.getByText('9%', { exact: true }).click()
  await expect(log(page)).toHaveText('0.09')
})

test('keeps the scores of an evaluation until they are saved', async ({ page, practice }) => {
  await openSection(page, 'BillPopups')
  await open(page, '供货商评价')
  const scores = page.locator('.record input')
  await expect(scores).toHaveCount(2)

  await button(page, '保存').click()
  await expect(page.getByText('货品新鲜评分为空，不能评价')).toBeVisible()
  await scores.last().fill('150')
  await page.locator('textarea').fill('好')
  await practice.refuse({ m: 'saveEvaluate' }, { message: '评价已截止' })
  await button(page, '保存').click()
  await expect(page.getByText('评价已截止')).toBeVisible()
  await button(page, '确认').click()
  await button(page, '刷新').click()
  await answer(page, '刷新会清空未保存的评分,是否继续?', '取消')
  await expect(scores.last()).toHaveValue('100')

  await button(page, '保存').click()
  await expect(page.getByText('评价成功')).toBeVisible()
  await expect(scores).toHaveCount(0)
  const [, saved] = await practice.requests({ m: 'saveEvaluate' })
  expect(saved?.body).toMatchObject({
    billId: 'bill1',
    records: [{ score: 90 }, { score: 100 }, { score: null, evaluateMemo: '好' }],
  })
})

test('adds and removes the attachments of a bill in one save', async ({ page, practice }) => {
  const tiles = page.locator('.van-popup .photo-tiles .picture')
  const add = (name: string) =>
    page.locator('input[type=file]').setInputFiles({ name, mimeType: 'image/png', buffer: Buffer.from(name) })
  const saved = async () => (await practice.requests({ path: '/uploadPictures' })).at(-1)?.body

  await openSection(page, 'BillPopups')
  await open(page, '附件上传')
  await add('a.jpeg')
  await expect(page.getByText('图片类型必须是.gif,jpg,png中的一种')).toBeVisible()
  for (const name of ['1.png', '2.png', '3.PNG', '4.png', '5.png', '6.png', '7.png']) await add(name)
  await expect(page.getByText('最多可上传6张图片!')).toBeVisible()
  await expect(tiles).toHaveCount(6)
  await expect(page.locator('.van-toast')).toBeHidden()
  await button(page, '保存').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(tiles).toHaveCount(0)
  const { 'input_files[]': sent } = (await saved()) as { 'input_files[]': string[] }
  expect(sent).toHaveLength(6)

  await expect(page.locator('.van-toast')).toBeHidden()
  await open(page, '附件上传')
  for (const _ of [1, 2])
    await page.locator('.van-popup').getByRole('button', { name: '删除' }).first().click()
  await button(page, '保存').click()
  await expect(tiles).toHaveCount(0)
  const { del_filename: removed = '', ...others } = (await saved()) as Record<string, string>
  // The server returns each picture's data URL with a suffix.
  expect(removed.replace(/#picture\d+/g, '')).toBe(sent.slice(0, 2).join('\r\n'))
  expect(others).toEqual({})
})

test('takes photos of a line up to their limit', async ({ page }) => {
  await openSection(page, 'BillPopups')
  const strip = page.locator('.gallery-case').nth(1)
  const add = strip.getByRole('button', { name: '添加图片' })

  for (const source of ['拍摄', '从手机相册选择', '拍摄']) {
    await add.click()
    await page.getByText(source).click()
  }
  await expect(strip.locator('img')).toHaveCount(3)
  await expect(add).toHaveCount(0)
  await strip.getByRole('button', { name: '删除' }).first().click()
  await expect(add).toBeVisible()
})

test('keeps an out-bound line open until its amounts are valid', async ({ page }) => {
  await openSection(page, 'IssueLossLines')
  const cell = page.locator('.line-cell').first()
  const amount = cell.locator('input').first()
  const assist = cell.locator('input').last()

  // Change mark, money with tax, typing lock.
  await expect(log(page)).toHaveText('[ null, 8.49, false ]')
  await amount.fill('0')
  await amount.blur()
  await expect(page.getByText('数量不能为0!')).toBeVisible()
  await expect(amount).toBeFocused()

  await amount.fill('4')
  await assist.fill('0')
  await amount.focus()
  await expect(assist).toBeFocused()
  await expect(log(page)).toHaveText('[ "edit", 11.32, true ]')
  await assist.fill('3')
  await assist.blur()
  await expect(log(page)).toHaveText('[ "edit", 11.32, false ]')
})

test('edits a copy of an out-bound line', async ({ page }) => {
  await openSection(page, 'IssueLossLines')
  const edit = button(page, '编辑')
  const memo = page.getByPlaceholder('请输入备注')

  await edit.click()
  await memo.fill('急用')
  await page.goBack()
  await answer(page, /是否关闭页面/)
  await expect(memo).toHaveCount(0)

  await edit.click()
  await expect(memo).toHaveValue('')
  await page.getByText('用餐类型').click()
  await page.getByText('堂食').click()
  await expect(page.locator('.van-cell', { hasText: '用餐类型' })).toContainText('堂食')
  await memo.fill('急用')
  await button(page, '保存').click()
  await edit.click()
  await expect(memo).toHaveValue('急用')
})

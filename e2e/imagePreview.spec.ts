import { expect, test } from '@playwright/test'
import { openSection } from './support/gallery'

test("a picture whose code loads slowly doesn't open after going back", async ({ page }) => {
  await page.route('**/vantPreview*', async (route) => {
    await page.waitForTimeout(500)
    await route.continue()
  })
  await openSection(page, 'Basics')
  const picture = page.locator('.lo-img.picture').first()
  const preview = page.locator('.van-image-preview')
  const code = page.waitForResponse('**/vantPreview*')
  await picture.tap()
  await page.goBack()
  await code
  await page.waitForTimeout(300)
  await expect(preview).toBeHidden()

  await picture.tap()
  await expect(preview).toBeVisible()
})

test("says so when a picture's code can't be loaded", async ({ page }) => {
  await page.route('**/vantPreview*', (route) => route.abort())
  await openSection(page, 'Basics')
  await page.locator('.lo-img.picture').first().tap()
  await expect(page.getByText('请求失败！')).toBeVisible()
})

test('a double tap opens a picture, and a later tap closes it', async ({ page }) => {
  await openSection(page, 'Basics')
  const preview = page.locator('.van-image-preview')
  const now = Date.now()
  await page.clock.setFixedTime(now)
  await page.locator('.lo-img.picture').first().tap()
  await expect(preview).toBeVisible()
  await page.touchscreen.tap(180, 300)
  await page.waitForTimeout(400)
  await expect(preview).toBeVisible()

  await page.clock.setFixedTime(now + 2000)
  await page.touchscreen.tap(180, 300)
  await expect(preview).toBeHidden()
})

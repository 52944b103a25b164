import { expect, test } from '@playwright/test'
import { openSection } from './support/gallery'

test('a picture opens at the second tap if its code failed to load, but never after going back', async ({
  page,
}) => {
  let requests = 0
  await page.route('**/vantPreview*', async (route) => {
    requests++
    if (requests === 1) return route.abort()
    await new Promise((resolve) => setTimeout(resolve, 500))
    return route.continue()
  })
  await openSection(page, 'Basics')
  const picture = page.locator('.lo-img.picture').first()
  const preview = page.locator('.van-image-preview')
  await picture.tap()
  await expect.poll(() => requests).toBe(1)

  await picture.tap()
  await expect.poll(() => requests).toBe(2)
  await page.goBack()
  await page.waitForTimeout(1000)
  await expect(preview).toBeHidden()

  await picture.tap()
  await expect(preview).toBeVisible()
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

import type { Page } from '@playwright/test'
import { expect } from './practice'

/** Opens a section of the gallery, with a screen behind it for the back key to lead to. */
export async function openSection(page: Page, name: string): Promise<void> {
  await page.goto(`/src/gallery/?section=${name}`)
  await expect(page.locator('output').first()).toBeVisible()
  // Popups never hold back the way to the sign-in screen, at which the page begins.
  await expect(page.locator('[data-route="/login"]')).toBeVisible()
  for (const path of ['/main/report', '/main/home']) {
    // A section that signs in when it opens holds every other way back until the server has answered.
    await expect(async () => {
      await page.evaluate((to) => (location.hash = to), path)
      await expect(page.locator(`[data-route="${path}"]`)).toBeVisible({ timeout: 1000 })
    }).toPass()
  }
}

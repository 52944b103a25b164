import type { Page } from '@playwright/test'
import { expect } from './practice'

/** Opens a section of the gallery, with another route in the history for the back key. */
export async function openSection(page: Page, name: string): Promise<void> {
  await page.goto(`/src/gallery/?section=${name}`)
  await expect(page.locator('output').first()).toBeVisible()
  // The gallery starts at this route. Popups never block the way to the sign-in screen, so
  // the test leaves it first.
  await expect(page.locator('[data-route="/login"]')).toBeVisible()
  for (const path of ['/main/report', '/main/home']) {
    // While a section is signing in, the app refuses navigations; hence the retries.
    await expect(async () => {
      await page.evaluate((to) => (location.hash = to), path)
      await expect(page.locator(`[data-route="${path}"]`)).toBeVisible({ timeout: 1000 })
    }).toPass()
  }
}

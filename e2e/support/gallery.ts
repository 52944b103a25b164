import type { Page } from '@playwright/test'
import { expect } from './practice'

/** Opens a section of the gallery, with a screen behind it for the back key to lead to. */
export async function openSection(page: Page, name: string): Promise<void> {
  await page.goto(`/gallery.html?section=${name}`)
  await expect(page.locator('output').first()).toBeVisible()
  // Popups never hold back the way to the sign-in screen, at which the page begins.
  for (const path of ['/login', '/main/report', '/main/home']) {
    if (path !== '/login') await page.evaluate((to) => (location.hash = to), path)
    await expect(page.locator(`[data-route="${path}"]`)).toBeVisible()
  }
}

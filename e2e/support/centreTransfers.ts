import type { Page } from '@playwright/test'
import { expect, type Practice } from './practice'
import { signIn } from './signIn'

/** Opens the list of transfers between a centre's warehouses. */
export async function openTransfers(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.goto('/#/centerInside4cld')
  await expect(page.locator('article')).toHaveCount(4)
}

/** Opens the newest transfer, which has two lines and isn't submitted yet. */
export async function openTransfer(page: Page, practice: Practice): Promise<void> {
  await openTransfers(page, practice)
  await page.locator('article').first().click()
  await expect(page.getByText('明细：2')).toBeVisible()
}

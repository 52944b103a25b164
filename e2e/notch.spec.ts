import type { Page } from '@playwright/test'
import { button, services } from './support/bill'
import { openSection } from './support/gallery'
import { expect, test } from './support/practice'
import { submitSignIn } from './support/signIn'

const insets = { top: 59, bottom: 34 }

test.beforeEach(async ({ page }) => {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setSafeAreaInsetsOverride', { insets })
})

const topOf = async (page: Page, name: string) => (await button(page, name).boundingBox())?.y

test("the notch covers neither a notice nor the button of the customer edition's menu", async ({
  page,
  practice,
}) => {
  await practice.settings({ systemParams: { customVersion: 'ED_BIRCH' } })
  await submitSignIn(page, practice)
  await expect(button(page, '全部')).toBeVisible()
  expect(await topOf(page, '我的')).toBeGreaterThanOrEqual(insets.top)
  await (await services(page)).evaluate(({ $qyNotify }) => void $qyNotify.fail('数量必须大于0！'))
  await expect(page.locator('.van-notify')).toHaveCSS('padding-top', `${insets.top + 8}px`)
})

test('a question in the middle of the screen leaves no room for the notch', async ({ page }) => {
  await openSection(page, 'BillPopups')
  await page.locator('.van-cell').getByText('拒绝理由', { exact: true }).click()
  await expect(page.locator('.popup-box .lo-header')).toHaveCSS('padding-top', '0px')
  await expect(page.locator('.popup-box .lo-bottom-btn-bar')).toHaveCSS('padding-bottom', '6px')
})

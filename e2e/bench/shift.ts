import type { Page } from '@playwright/test'
import { button, openScreen } from '../support/bill'
import { lengthen, report } from '../support/measure'
import { test } from '../support/practice'
import { signIn } from '../support/signIn'

const bills = 20

/** Opens a long bill and its goods picker, and leaves both without a change. */
async function lookAtBill(page: Page): Promise<void> {
  await openScreen(page, 'stockInBill')
  await page.locator('article').first().click()
  await page.locator('.line-cell').first().waitFor()
  await button(page, '添加品项').click()
  await button(page, '编辑品项').click()
  await page.locator('.picker-row').first().waitFor()
  for (const popup of [2, 1]) {
    await page.goBack()
    await page.waitForFunction((left) => document.querySelectorAll('.popup-page').length < left, popup)
  }
  await openScreen(page, 'main/home')
  await page.locator('.bill-page').waitFor({ state: 'detached' })
}

test("the memory that a day's work leaves occupied", async ({ page, practice }) => {
  await signIn(page, practice)
  await lengthen(page, 500)
  const devtools = await page.context().newCDPSession(page)
  const heap = async () => {
    await devtools.send('HeapProfiler.collectGarbage')
    const { usedSize } = await devtools.send('Runtime.getHeapUsage')
    return usedSize / 1e6
  }
  await lookAtBill(page)
  const first = await heap()
  report('at home after the first bill', first, 'MB')
  for (let count = 1; count < bills; count++) await lookAtBill(page)
  report(`the same after ${bills} bills`, await heap(), 'MB', 1.5 * first)
})

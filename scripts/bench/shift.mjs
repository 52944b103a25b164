import { repeat, rewrite, show, signedIn } from '../phone.mjs'

const bills = 20

/** Opens a long bill and its goods picker, and leaves both without a change. */
async function lookAtBill(page) {
  await show(page, 'stockInBill')
  await page.locator('article').first().click()
  await page.locator('.line-cell').first().waitFor()
  await page.getByRole('button', { name: '添加品项' }).click()
  await page.getByRole('button', { name: '编辑品项', exact: true }).click()
  await page.locator('.picker-row').first().waitFor()
  for (const popup of [2, 1]) {
    await page.goBack()
    await page.waitForFunction((left) => document.querySelectorAll('.popup-page').length < left, popup)
  }
  await show(page, 'main/home')
  await page.locator('.bill-page').waitFor({ state: 'detached' })
}

/** What a day's work leaves in memory. */
export async function bench({ browser, baseUrl }) {
  const page = await signedIn(browser, baseUrl)
  await rewrite(page, /\/stockinbills\/bill\w+\/users\/\w+\?loginFlag/, ({ storeBills: [bill] }) => {
    bill.details = repeat(bill.details, 500)
  })
  const devtools = await page.context().newCDPSession(page)
  const heap = async () => {
    await devtools.send('HeapProfiler.collectGarbage')
    const { usedSize } = await devtools.send('Runtime.getHeapUsage')
    return usedSize / 1e6
  }
  await lookAtBill(page)
  const first = await heap()
  for (let count = 1; count < bills; count++) await lookAtBill(page)
  const last = await heap()
  await page.context().close()
  return [
    { name: 'memory at home after the first bill', value: first, unit: 'MB' },
    { name: `the same after ${bills} bills`, value: last, unit: 'MB', aim: 1.5 * first },
  ]
}

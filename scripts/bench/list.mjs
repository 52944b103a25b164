import { median, repeat, rewrite, scrollThrough, show, signedIn, slowDown, workOn } from '../phone.mjs'

const turns = 10

/** A list of 1,000 bills, after its user has seen all of them. */
export async function bench({ browser, baseUrl }) {
  const page = await signedIn(browser, baseUrl)
  await rewrite(page, /\/stockinbills\/users\/\w+\?loginFlag/, (answer) => {
    answer.storeBills = repeat(answer.storeBills, 1000)
  })
  await show(page, 'stockInBill')
  await page.locator('article').first().waitFor()
  await scrollThrough(page, 'article')
  await slowDown(page)
  const click = (element) => element.click()
  const turning = await workOn(page, 'button[aria-label="批量操作"]', click, turns)
  await page.getByRole('button', { name: '批量操作' }).click()
  await page.getByRole('checkbox').first().waitFor()
  const ticking = await workOn(page, 'article', click, turns)
  await page.context().close()
  return [
    { name: '1,000 bills seen, to batch mode and back', value: median(turning), unit: 'ms', aim: 100 },
    { name: '1,000 bills seen, ticking one', value: median(ticking), unit: 'ms', aim: 100 },
  ]
}

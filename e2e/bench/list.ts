import { button, openScreen } from '../support/bill'
import { median, repeat, report, rewrite, scrollThrough, slowDown, workOn } from '../support/measure'
import { test } from '../support/practice'
import { signIn } from '../support/signIn'

const turns = 10
const click = (element: HTMLElement) => element.click()

test('a list of 1,000 bills, after scrolling through all of them', async ({ page, practice }) => {
  await signIn(page, practice)
  await rewrite<{ storeBills: object[] }>(page, /\/stockinbills\/users\/\w+\?loginFlag/, (answer) => {
    answer.storeBills = repeat(answer.storeBills, 1000)
  })
  await openScreen(page, 'stockInBill')
  await page.locator('article').first().waitFor()
  await scrollThrough(page, 'article')
  await slowDown(page)
  const turning = await workOn(page, 'button[aria-label="批量操作"]', click, turns)
  report('to batch mode and back', median(turning), 'ms', 100)
  await button(page, '批量操作').click()
  await page.getByRole('checkbox').first().waitFor()
  report('ticking one', median(await workOn(page, 'article', click, turns)), 'ms', 100)
})

import type { Page } from '@playwright/test'
import { button, openScreen } from '../support/bill'
import { lengthen, median, report, scrollThrough, slowDown, workOn } from '../support/measure'
import { test } from '../support/practice'
import { signIn } from '../support/signIn'

const openings = 5
const taps = 10
const keys = 40

const amounts = '.line-cell input'

/** Measures the milliseconds from the bill's response until its first amount can be edited. */
async function open(page: Page): Promise<number> {
  await openScreen(page, 'stockInBill')
  const bill = page.locator('article').first()
  await bill.waitFor()
  const usable = page.evaluate(
    (input) =>
      new Promise<number>((resolve) => {
        const look = () => {
          if (!document.querySelector(input)) return requestAnimationFrame(look)
          // The next frame begins when the one with the field has been drawn.
          return requestAnimationFrame(() => resolve(performance.now()))
        }
        look()
      }),
    amounts,
  )
  await bill.click()
  const shown = await usable
  const arrived = await page.evaluate(() => {
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    return requests.findLast(({ name }) => /stockinbills\/bill\w+\/users/.test(name))?.responseEnd
  })
  return shown - (arrived ?? NaN)
}

async function leave(page: Page): Promise<void> {
  await openScreen(page, 'stockInBill')
  await button(page, '确认').click()
}

for (const length of [500, 1000]) {
  test(`a receipt of ${length} lines, after scrolling through all of them`, async ({ page, practice }) => {
    await signIn(page, practice)
    await lengthen(page, length)
    await slowDown(page)
    const times: number[] = []
    for (let index = 0; index < openings; index++) {
      if (index) await leave(page)
      times.push(await open(page))
    }
    report('from answer to use', median(times), 'ms', 300)

    await scrollThrough(page, amounts)
    const tapping = await workOn(
      page,
      amounts,
      (input, turn) => (turn % 2 ? input.blur() : input.focus()),
      2 * taps,
    )
    report('a tap into an amount', median(tapping.filter((_, turn) => turn % 2 === 0)), 'ms', 100)

    await page.locator(amounts).first().focus()
    const typing = await workOn<HTMLInputElement>(
      page,
      amounts,
      (input, turn) => {
        input.value = String(turn + 1)
        input.dispatchEvent(new InputEvent('input', { bubbles: true }))
      },
      keys,
    )
    report('a key', median(typing), 'ms', 16)

    await page.locator(amounts).first().blur()
    await button(page, '搜索品项').click()
    await page.locator('.ticked-cell').first().waitFor()
    const searching = await workOn<HTMLInputElement>(
      page,
      '.popup-page [type=search]',
      (input, turn) => {
        input.value = ['上', '上海', '上', ''][turn % 4] ?? ''
        input.dispatchEvent(new InputEvent('input', { bubbles: true }))
      },
      keys,
    )
    report('a letter in their search', median(searching), 'ms', 100)
  })
}

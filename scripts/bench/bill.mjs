import { median, repeat, rewrite, scrollThrough, show, signedIn, slowDown, workOn } from '../phone.mjs'

const openings = 5
const taps = 10
const keys = 40

const amounts = '.line-cell input'

/** Milliseconds from the arrival of the bill until its first amount can be typed in. */
async function open(page) {
  await show(page, 'stockInBill')
  const bill = page.locator('article').first()
  await bill.waitFor()
  const usable = page.evaluate(
    (input) =>
      new Promise((resolve) => {
        const look = () => {
          if (!document.querySelector(input)) return requestAnimationFrame(look)
          // The frame that shows it has been drawn when the next one begins.
          requestAnimationFrame(() => resolve(performance.now()))
        }
        look()
      }),
    amounts,
  )
  await bill.click()
  const shown = await usable
  const arrived = await page.evaluate(() => {
    const requests = performance.getEntriesByType('resource')
    return requests.filter(({ name }) => /stockinbills\/bill\w+\/users/.test(name)).at(-1).responseEnd
  })
  return shown - arrived
}

async function leave(page) {
  await show(page, 'stockInBill')
  await page.getByRole('button', { name: '确认' }).click()
}

/** A receipt whose sum follows each key, after its user has seen all lines. */
async function measure(browser, baseUrl, length) {
  const page = await signedIn(browser, baseUrl)
  await rewrite(page, /\/stockinbills\/bill\w+\/users\/\w+\?loginFlag/, ({ storeBills: [bill] }) => {
    bill.details = repeat(bill.details, length)
  })
  await slowDown(page)
  const times = []
  for (let index = 0; index < openings; index++) {
    if (index) await leave(page)
    times.push(await open(page))
  }
  await scrollThrough(page, amounts)
  const tapping = await workOn(
    page,
    amounts,
    (input, turn) => (turn % 2 ? input.blur() : input.focus()),
    2 * taps,
  )
  await page.locator(amounts).first().focus()
  const typing = await workOn(
    page,
    amounts,
    (input, turn) => {
      input.value = String(turn + 1)
      input.dispatchEvent(new InputEvent('input', { bubbles: true }))
    },
    keys,
  )
  await page.locator(amounts).first().blur()
  await page.getByRole('button', { name: '搜索品项' }).click()
  await page.locator('.ticked-cell').first().waitFor()
  const searching = await workOn(
    page,
    '.popup-page [type=search]',
    (input, turn) => {
      input.value = ['上', '上海', '上', ''][turn % 4]
      input.dispatchEvent(new InputEvent('input', { bubbles: true }))
    },
    keys,
  )
  await page.context().close()
  return [
    { name: `${length} lines, from answer to use`, value: median(times), unit: 'ms', aim: 300 },
    {
      name: `${length} lines seen, a tap into an amount`,
      value: median(tapping.filter((_, turn) => turn % 2 === 0)),
      unit: 'ms',
      aim: 100,
    },
    { name: `${length} lines seen, a key`, value: median(typing), unit: 'ms', aim: 16 },
    { name: `${length} lines, a letter in their search`, value: median(searching), unit: 'ms', aim: 100 },
  ]
}

export const bench = async ({ browser, baseUrl }) => [
  ...(await measure(browser, baseUrl, 500)),
  ...(await measure(browser, baseUrl, 1000)),
]

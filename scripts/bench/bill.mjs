import { slowDown } from '../slowPage.mjs'

const openings = 5
const keystrokes = 60
const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

async function signIn(page, baseUrl) {
  await page.goto(baseUrl)
  await page.getByPlaceholder('请输入网址').fill(`${new URL(baseUrl).host}/vovad`)
  await page.getByPlaceholder('请输入账号').fill('center')
  await page.getByPlaceholder('请输入密码').fill('123456')
  await page.getByRole('button', { name: '登录' }).click()
  await page.waitForURL(/main/)
}

/** Milliseconds from the arrival of the bill until its first amount can be typed in. */
async function open(page) {
  await page.evaluate(() => (location.hash = '#/centerInside4cld'))
  const bill = page.locator('article').last()
  await bill.waitFor()
  const usable = page.evaluate(
    () =>
      new Promise((resolve) => {
        const look = () => {
          if (!document.querySelector('.line-cell input')) return requestAnimationFrame(look)
          // The frame that shows it has been drawn when the next one begins.
          requestAnimationFrame(() => resolve(performance.now()))
        }
        look()
      }),
  )
  await bill.click()
  const shown = await usable
  const arrived = await page.evaluate(() => {
    const requests = performance.getEntriesByType('resource')
    const reading = requests.filter(({ name }) => /centerInside4cld\/bill\w+\?/.test(name)).at(-1)
    return reading.responseEnd
  })
  return shown - arrived
}

/** Milliseconds that the page works on each digit typed into an amount, its layout included. */
const type = (page) =>
  page.evaluate(async (count) => {
    const input = document.querySelector('.line-cell input')
    const times = []
    input.focus()
    for (let index = 0; index < count; index++) {
      const begin = performance.now()
      input.value = String(index + 1)
      input.dispatchEvent(new InputEvent('input', { bubbles: true }))
      await Promise.resolve()
      await new Promise((resolve) => queueMicrotask(resolve))
      document.body.getBoundingClientRect()
      times.push(performance.now() - begin)
      await new Promise(requestAnimationFrame)
    }
    return times
  }, keystrokes)

export async function bench({ browser, baseUrl }) {
  const page = await browser.newPage({ viewport: { width: 375, height: 667 }, isMobile: true })
  await signIn(page, baseUrl)
  await slowDown(page)
  const times = []
  for (let index = 0; index < openings; index++) times.push(await open(page))
  const typing = await type(page)
  await page.close()
  return [
    { name: 'bill of 500 lines, from answer to use', value: median(times), unit: 'ms', aim: 1000 },
    { name: 'bill of 500 lines, one keystroke', value: median(typing), unit: 'ms', aim: 16 },
  ]
}

/** What the figures have in common: a page as on a phone, and the work that it does. */

export const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

/** Lets a page run at about the speed of a cheap phone. */
export async function slowDown(page, times = 4) {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: times })
}

/** Opens a page in a browser of its own, and signs in. The path tells the kind of server. */
export async function signedIn(browser, baseUrl, { path = '', account = 'store' } = {}) {
  const context = await browser.newContext({
    viewport: { width: 375, height: 667 },
    hasTouch: true,
    isMobile: true,
  })
  const page = await context.newPage()
  await page.goto(baseUrl)
  await page.getByPlaceholder('请输入网址').fill(`${new URL(baseUrl).host}${path}`)
  await page.getByPlaceholder('请输入账号').fill(account)
  await page.getByPlaceholder('请输入密码').fill('123456')
  await page.getByRole('button', { name: '登录' }).click()
  await page.waitForURL(/main/)
  return page
}

export const show = (page, route) => page.evaluate((hash) => (location.hash = hash), `#/${route}`)

/** Changes what the practice server answers: `change` gets the answer's data. */
export const rewrite = (page, address, change) =>
  page.route(address, async (route) => {
    const response = await route.fetch()
    const json = await response.json()
    change(json.data)
    await route.fulfill({ response, json })
  })

/** The records again and again, until there are enough of them, each with an id of its own. */
export const repeat = (records, count) =>
  Array.from({ length: count }, (_, index) => ({ ...records[index % records.length], id: `r${index}` }))

/** Scrolls through all that there is, as a user does who works down a list, and back. */
export const scrollThrough = (page, selector) =>
  page.evaluate(async (inside) => {
    const all = [...document.querySelectorAll('.lo-app-container')]
    const scroller = all.filter((element) => element.querySelector(inside)).at(-1)
    const frame = () => new Promise(requestAnimationFrame)
    for (let top = 0; top < scroller.scrollHeight; top += 600) {
      scroller.scrollTop = top
      await frame()
    }
    scroller.scrollTop = 0
    for (let wait = 0; wait < 10; wait++) await frame()
  }, selector)

/**
 * Milliseconds that the page works on each of some inputs, its layout included. `act` runs in the page and gets the
 * element and the number of the turn.
 */
export const workOn = (page, selector, act, turns) =>
  page.evaluate(
    async ([place, source, count]) => {
      const run = new Function(`return ${source}`)()
      const times = []
      for (let turn = 0; turn < count; turn++) {
        const element = [...document.querySelectorAll(place)].find((found) => found.offsetParent)
        const begin = performance.now()
        run(element, turn)
        // The last of the page's own steps that follow at once.
        await new Promise((resolve) => queueMicrotask(() => queueMicrotask(resolve)))
        document.body.getBoundingClientRect()
        times.push(performance.now() - begin)
        for (let wait = 0; wait < 3; wait++) await new Promise(requestAnimationFrame)
      }
      return times
    },
    [selector, act.toString(), turns],
  )

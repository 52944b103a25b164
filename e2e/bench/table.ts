import type { Browser, CDPSession, Page } from '@playwright/test'
import { button } from '../support/bill'
import { median, report, slowDown } from '../support/measure'
import { test } from '../support/practice'

interface Frames {
  all: number
  late: number
  blank: number
}

/** Runs in the page during a fling: counts late frames, and frames with missing rows. */
function watchFrames(): void {
  const scroller = document.querySelector('.scroller')
  const frames = { all: 0, late: 0, blank: 0 }
  let last = performance.now()
  let request = requestAnimationFrame(function frame(now) {
    const passed = Math.round((now - last) / (1000 / 60))
    frames.all += Math.max(passed, 1)
    frames.late += Math.max(passed - 1, 0)
    last = now
    const { left = 0, top = 0, height = 0 } = scroller?.getBoundingClientRect() ?? {}
    const hit = document.elementFromPoint(left + 20, top + height / 2)
    if (!hit?.closest('.lo-table-row, .row')) frames.blank++
    request = requestAnimationFrame(frame)
  })
  window.stopFrames = () => {
    cancelAnimationFrame(request)
    return frames
  }
}

declare global {
  interface Window {
    stopFrames(): Frames
  }
}

interface Opened {
  page: Page
  devtools: CDPSession
}

/** Returns the seconds for which the page's main thread has worked. */
async function workOf(devtools: CDPSession): Promise<number> {
  const { metrics } = await devtools.send('Performance.getMetrics')
  return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? NaN
}

/** Flings from the top. A busy machine also delays frames, so the page's own work is measured too. */
async function fling({ page, devtools }: Opened) {
  await page.locator('.scroller').evaluate((scroller) => (scroller.scrollTop = 0))
  await page.waitForTimeout(300)
  const before = await workOf(devtools)
  await page.evaluate(watchFrames)
  for (let turn = 0; turn < 5; turn++) {
    await devtools.send('Input.synthesizeScrollGesture', { x: 180, y: 350, yDistance: -8000, speed: 5000 })
  }
  await page.waitForTimeout(300)
  const { all, late, blank } = await page.evaluate(() => window.stopFrames())
  return { dropped: (100 * late) / all, blank, work: (await workOf(devtools)) - before }
}

async function open(browser: Browser, section: string): Promise<Opened> {
  const context = await browser.newContext()
  const page = await context.newPage()
  await page.goto(`/src/gallery/?section=${section}`)
  await slowDown(page)
  await page.locator('.lo-table-row[data-index], .row').first().waitFor()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Performance.enable')
  return { page, devtools }
}

test('a table of 50,000 rows and 30 columns, and a plain virtual list', async ({ browser }) => {
  const list = await open(browser, 'PlainVirtualList')
  const table = await open(browser, 'VirtualTable')
  const flings = { list: [await fling(list)], table: [await fling(table)] }
  // Alternates between the two, so that other load on the machine affects both.
  for (let turn = 1; turn < 3; turn++) {
    flings.list.push(await fling(list))
    flings.table.push(await fling(table))
  }
  const middle = (part: 'list' | 'table', figure: 'dropped' | 'work') =>
    median(flings[part].map((one) => one[figure]))
  report('frames without rows', Math.max(...flings.table.map(({ blank }) => blank)), 'frames', 0)
  report('dropped frames, long fling', middle('table', 'dropped'), '%', 2 * middle('list', 'dropped'))
  report('the same in the list', middle('list', 'dropped'), '%')
  report('work, long fling', middle('table', 'work'), 's', 2 * middle('list', 'work'))
  report('the same in the list', middle('list', 'work'), 's')

  const times: number[] = []
  for (let turn = 0; turn < 5; turn++) {
    await button(table.page, 'initGrid').click()
    await table.page.waitForTimeout(200)
    times.push(parseFloat((await table.page.locator('output').innerText()).slice('initGrid '.length)))
  }
  report('initGrid, median of 5', median(times), 'ms', 100)
  report('drawn rows', await table.page.locator('.moving [data-index]').count(), 'rows')
})

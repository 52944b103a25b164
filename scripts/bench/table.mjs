/*
 * Compares flings through a virtual table with flings through a plain virtual list, in a gallery
 * built into a temporary folder and served on a free port. Both pages stay open and are flung in
 * turns, and twice the list's median is the table's aim for dropped frames and for work. Then the
 * table page is made to time `initGrid`, and its drawn rows are counted. Once the server runs, it
 * and the folder are cleared away even when a measurement throws.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, preview } from 'vite'
import { freePort } from '../run.mjs'
import { median, slowDown } from '../phone.mjs'

/** Runs in the page while the finger flings: how evenly frames come, and whether rows are ever missing. */
function watchFrames() {
  const scroller = document.querySelector('.scroller')
  const state = { frames: 0, late: 0, blank: 0 }
  let last = performance.now()
  const frame = (now) => {
    // The time since the last frame, counted in frames of 60 Hz: 50 ms make 3, of which one was
    // drawn and two are late. It can be 0 when frames come faster, hence the lower bounds below.
    const passed = Math.round((now - last) / (1000 / 60))
    state.frames += Math.max(passed, 1)
    state.late += Math.max(passed - 1, 0)
    last = now
    const { left, top, height } = scroller.getBoundingClientRect()
    // Probes one point, 20 px from the left edge and halfway down. If nothing is there, or
    // something outside a row, the frame counts as blank.
    const hit = document.elementFromPoint(left + 20, top + height / 2)
    if (!hit?.closest('.lo-table-row, .row')) state.blank++
    // The handle changes with each frame, and `fling` needs the newest one to stop the loop.
    state.request = requestAnimationFrame(frame)
  }
  state.request = requestAnimationFrame(frame)
  window.frameWatch = state
}

/** Seconds in which the page's own thread has worked. */
async function workOf(devtools) {
  // The figure is a running total, so only the difference of two readings tells what a fling cost.
  const { metrics } = await devtools.send('Performance.getMetrics')
  return metrics.find(({ name }) => name === 'TaskDuration').value
}

/** Flings from the top. Frames are lost to a busy machine, too; the work is the page's own. */
async function fling({ page, devtools }) {
  await page.evaluate(() => (document.querySelector('.scroller').scrollTop = 0))
  // Lets the jump to the top finish first, so that its work is over before the first reading.
  await page.waitForTimeout(300)
  const before = await workOf(devtools)
  await page.evaluate(watchFrames)
  for (let turn = 0; turn < 5; turn++) {
    // A negative distance scrolls down. At 5000 px a second, 8000 px take 1.6 s, and the five
    // turns ask for 40,000 px in all.
    await devtools.send('Input.synthesizeScrollGesture', { x: 180, y: 350, yDistance: -8000, speed: 5000 })
  }
  await page.waitForTimeout(300)
  const { frames, late, blank } = await page.evaluate(() => {
    cancelAnimationFrame(window.frameWatch.request)
    return window.frameWatch
  })
  // Late frames are part of `frames`, so the share stays below 100: 3 late ones among 300 make 1
  // %.
  return { dropped: (100 * late) / frames, blank, work: (await workOf(devtools)) - before }
}

async function open(browser, address) {
  const context = await browser.newContext({
    viewport: { width: 375, height: 667 },
    hasTouch: true,
    isMobile: true,
  })
  const page = await context.newPage()
  await page.goto(address)
  // Comes after `goto`, other than in the start benchmark, because loading isn't measured here.
  await slowDown(page)
  await page.locator('.lo-table-row[data-index], .row').first().waitFor()
  const devtools = await context.newCDPSession(page)
  // `workOf` depends on this: metrics are collected only once the domain is enabled.
  await devtools.send('Performance.enable')
  return { page, devtools }
}

/** 50,000 rows of 30 columns. They stand in the gallery, which is built with the test pages. */
export async function bench({ browser }) {
  const outDir = await mkdtemp(join(tmpdir(), 'gallery-'))
  const port = await freePort()
  await build({ mode: 'e2e', build: { outDir, emptyOutDir: true }, logLevel: 'warn' })
  const server = await preview({
    mode: 'e2e',
    build: { outDir },
    preview: { port, strictPort: true },
    logLevel: 'warn',
  })
  const gallery = (section) => `http://localhost:${port}/src/gallery/?section=${section}`
  try {
    const list = await open(browser, gallery('PlainVirtualList'))
    const table = await open(browser, gallery('VirtualTable'))
    const pairs = []
    // In turns, so that whatever else the machine does meets both.
    for (let turn = 0; turn < 3; turn++) pairs.push({ list: await fling(list), table: await fling(table) })
    // Takes one figure of one page from each pair: dropped shares of 1, 4 and 2 give 2, so a
    // single bad turn doesn't decide.
    const middle = (part, figure) => median(pairs.map((pair) => pair[part][figure]))

    const times = []
    for (let turn = 0; turn < 5; turn++) {
      await table.page.getByRole('button', { name: 'initGrid' }).click()
      await table.page.waitForTimeout(200)
      // Cuts off the label and reads the number behind it; `parseFloat` ignores a unit that
      // follows, so `initGrid 12.5 ms` gives 12.5.
      times.push(parseFloat((await table.page.locator('output').textContent()).slice('initGrid '.length)))
    }
    return [
      { name: 'initGrid (median of 5)', value: median(times), unit: 'ms', aim: 100 },
      { name: 'drawn rows', value: await table.page.locator('.moving [data-index]').count(), unit: 'rows' },
      {
        name: 'frames without rows during a fling',
        value: Math.max(...pairs.map((pair) => pair.table.blank)),
        unit: 'frames',
        aim: 0,
      },
      {
        name: 'dropped frames, long fling',
        value: middle('table', 'dropped'),
        unit: '%',
        aim: 2 * middle('list', 'dropped'),
      },
      { name: 'the same in a plain virtual list', value: middle('list', 'dropped'), unit: '%' },
      {
        name: 'work, long fling',
        value: middle('table', 'work'),
        unit: 's',
        aim: 2 * middle('list', 'work'),
      },
      { name: 'the same in a plain virtual list', value: middle('list', 'work'), unit: 's' },
    ]
  } finally {
    // The server goes first, as it serves from the folder that is removed next.
    await server.close()
    await rm(outDir, { recursive: true })
  }
}

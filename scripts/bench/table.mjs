import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, preview } from 'vite'
import { freePort } from '../run.mjs'
import { slowDown } from '../phone.mjs'

/** Runs in the page while the finger flings: how evenly frames come, and whether rows are ever missing. */
function watchFrames() {
  const scroller = document.querySelector('.scroller')
  const state = { frames: 0, late: 0, blank: 0 }
  let last = performance.now()
  const frame = (now) => {
    const passed = Math.round((now - last) / (1000 / 60))
    state.frames += Math.max(passed, 1)
    state.late += Math.max(passed - 1, 0)
    last = now
    const { left, top, height } = scroller.getBoundingClientRect()
    const hit = document.elementFromPoint(left + 20, top + height / 2)
    if (!hit?.closest('.lo-table-row, .row')) state.blank++
    state.request = requestAnimationFrame(frame)
  }
  state.request = requestAnimationFrame(frame)
  window.frameWatch = state
}

async function fling(page) {
  await page.evaluate(watchFrames)
  const devtools = await page.context().newCDPSession(page)
  const center = { x: 180, y: 350 }
  for (let turn = 0; turn < 5; turn++) {
    await devtools.send('Input.synthesizeScrollGesture', {
      ...center,
      yDistance: -8000,
      speed: 5000,
    })
  }
  await page.waitForTimeout(300)
  return page.evaluate(() => {
    cancelAnimationFrame(window.frameWatch.request)
    return window.frameWatch
  })
}

async function measure(browser, address) {
  const context = await browser.newContext({
    viewport: { width: 375, height: 667 },
    hasTouch: true,
    isMobile: true,
  })
  const page = await context.newPage()
  await page.goto(address)
  await slowDown(page)
  await page.locator('.lo-table-row[data-index], .row').first().waitFor()
  return { page, ...(await fling(page)) }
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
  const gallery = (section) => `http://localhost:${port}/gallery.html?section=${section}`
  try {
    const list = await measure(browser, gallery('PlainVirtualList'))
    const table = await measure(browser, gallery('VirtualTable'))

    const times = []
    for (let turn = 0; turn < 5; turn++) {
      await table.page.getByRole('button', { name: 'initGrid' }).click()
      await table.page.waitForTimeout(200)
      times.push(parseFloat((await table.page.locator('output').textContent()).slice('initGrid '.length)))
    }
    const share = ({ late, frames }) => (100 * late) / frames
    return [
      { name: 'initGrid (median of 5)', value: times.sort((a, b) => a - b)[2], unit: 'ms', aim: 100 },
      { name: 'drawn rows', value: await table.page.locator('.moving [data-index]').count(), unit: 'rows' },
      { name: 'frames without rows during a fling', value: table.blank, unit: 'frames', aim: 0 },
      { name: 'dropped frames, long fling', value: share(table), unit: '%', aim: 2 * share(list) },
      { name: 'the same in a plain virtual list', value: share(list), unit: '%' },
    ]
  } finally {
    await server.close()
    await rm(outDir, { recursive: true })
  }
}

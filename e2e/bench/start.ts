import { gzipSync } from 'node:zlib'
import type { Browser } from '@playwright/test'
import { median, report, slowDown } from '../support/measure'
import { test } from '../support/practice'

const runs = 7

/** Runs in the page: records when the sign-in screen exists, and when it has been drawn. */
function watchSignIn() {
  new MutationObserver((_changes, observer) => {
    if (!document.querySelector('input[placeholder="请输入账号"]')) return
    observer.disconnect()
    performance.mark('there')
    requestAnimationFrame(() => setTimeout(() => performance.mark('drawn')))
  }).observe(document, { childList: true, subtree: true })
}

/**
 * Opens the app on a phone that has nothing in its cache. Downloads after the sign-in screen
 * has appeared don't count.
 */
async function start(browser: Browser) {
  const context = await browser.newContext()
  const page = await context.newPage()
  await page.addInitScript(watchSignIn)
  await slowDown(page)
  await page.goto('/', { waitUntil: 'commit' })
  await page.waitForFunction(() => performance.getEntriesByName('drawn').length > 0)
  const result = await page.evaluate(() => {
    const timeOf = (mark: string) => performance.getEntriesByName(mark)[0]?.startTime ?? NaN
    const files = performance.getEntriesByType('resource').filter((file) => file.startTime < timeOf('there'))
    return { time: timeOf('drawn'), files: files.map(({ name }) => name) }
  })
  await context.close()
  return result
}

test('from an empty cache to the sign-in screen', async ({ browser }) => {
  const times: number[] = []
  let files: string[] = []
  for (let run = 0; run < runs; run++) {
    const started = await start(browser)
    times.push(started.time)
    files = started.files
  }
  report(`median of ${runs}`, median(times), 'ms')
  for (const [name, extension, aim] of [
    ['script', '.js', 125],
    ['style', '.css', 37],
  ] as const) {
    const wanted = files.filter((file) => new URL(file).pathname.endsWith(extension))
    const bodies = await Promise.all(
      wanted.map(async (file) => Buffer.from(await (await fetch(file)).arrayBuffer())),
    )
    const kilobytes = (sizeOf: (body: Buffer) => number) =>
      bodies.reduce((sum, body) => sum + sizeOf(body), 0) / 1024
    report(
      name,
      kilobytes(({ length }) => length),
      'KB',
    )
    report(
      `${name}, compressed`,
      kilobytes((body) => gzipSync(body).length),
      'KB',
      aim,
    )
  }
})

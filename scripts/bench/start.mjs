/*
 * Measures a first visit up to the sign-in screen: how long it takes, and how much script and
 * style is requested by then. Each run opens a fresh browser context, whose page leaves two
 * performance marks that the run waits for and reads. The sizes come from the file list of the
 * first run, fetched again from Node afterwards; the time is the median of all runs.
 */
import { gzipSync } from 'node:zlib'
import { median, slowDown } from '../phone.mjs'

const runs = 7

/** Runs in the page: notes when the sign-in screen is there, and when it has been drawn. */
function watchSignIn() {
  new MutationObserver((_changes, observer) => {
    if (!document.querySelector('input[placeholder="请输入账号"]')) return
    observer.disconnect()
    performance.mark('there')
    // A timeout set within an animation frame runs after that frame has been rendered, so this
    // mark doesn't come before the paint.
    requestAnimationFrame(() => setTimeout(() => performance.mark('drawn')))
  }).observe(document, { childList: true, subtree: true })
}

/** Opens the app as on a phone that has never seen it. What it fetches after the sign-in screen is there doesn't count. */
async function start(browser, baseUrl) {
  const context = await browser.newContext({ viewport: { width: 375, height: 667 }, isMobile: true })
  const page = await context.newPage()
  // Has to come before `goto`: an init script runs ahead of the page's own scripts, so the
  // observer is there before the field can be.
  await page.addInitScript(watchSignIn)
  await slowDown(page)
  await page.goto(baseUrl, { waitUntil: 'commit' })
  await page.waitForFunction(() => performance.getEntriesByName('drawn').length > 0)
  const result = await page.evaluate(() => {
    const [there] = performance.getEntriesByName('there')
    const [drawn] = performance.getEntriesByName('drawn')
    // The start of a request decides: a file begun before the mark counts even if it arrived
    // later.
    const loaded = performance.getEntriesByType('resource').filter((file) => file.startTime < there.startTime)
    return { time: drawn.startTime, files: loaded.map((file) => file.name) }
  })
  await context.close()
  return result
}

async function sizesOf(files, extension) {
  // Only the path is compared, so `/a.js?v=1` counts as script, too.
  const wanted = files.filter((file) => new URL(file).pathname.endsWith(extension))
  const bodies = await Promise.all(
    wanted.map(async (file) => Buffer.from(await (await fetch(file)).arrayBuffer())),
  )
  // Files are measured one by one and then added up: bodies of 1024 and 2048 bytes give 3 KB.
  const kilobytes = (measure) => bodies.reduce((sum, body) => sum + measure(body), 0) / 1024
  return { raw: kilobytes((body) => body.length), compressed: kilobytes((body) => gzipSync(body).length) }
}

export async function bench({ browser, baseUrl }) {
  const starts = []
  for (let index = 0; index < runs; index++) starts.push(await start(browser, baseUrl))
  const [{ files }] = starts
  const script = await sizesOf(files, '.js')
  const style = await sizesOf(files, '.css')
  const time = median(starts.map((one) => one.time))
  return [
    { name: 'script until sign-in', value: script.raw, unit: 'KB' },
    { name: 'script until sign-in, compressed', value: script.compressed, unit: 'KB', aim: 125 },
    { name: 'style until sign-in', value: style.raw, unit: 'KB' },
    { name: 'style until sign-in, compressed', value: style.compressed, unit: 'KB', aim: 37 },
    { name: `from navigation to sign-in, median of ${runs}`, value: time, unit: 'ms' },
  ]
}

import { median, show, signedIn } from '../phone.mjs'

const runs = 3
/** As in a cellar: bytes a second, and milliseconds until an answer begins. */
const network = { offline: false, downloadThroughput: 50_000, uploadThroughput: 50_000, latency: 400 }

/** From the home screen to the first bill that is ever opened. */
async function openBill(browser, baseUrl) {
  const page = await signedIn(browser, baseUrl)
  await page.waitForLoadState('networkidle')
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Network.enable')
  await devtools.send('Network.emulateNetworkConditions', network)
  const files = []
  page.on('request', (request) => /\.(js|css)$/.test(request.url()) && files.push(request.url()))
  const begin = Date.now()
  await show(page, 'stockInBill')
  await page.locator('article').first().click()
  await page.locator('.line-cell input').first().waitFor()
  const time = (Date.now() - begin) / 1000
  await page.context().close()
  return { time, files: files.length }
}

export async function bench({ browser, baseUrl }) {
  const opened = []
  for (let run = 0; run < runs; run++) opened.push(await openBill(browser, baseUrl))
  return [
    { name: 'files for the first bill', value: median(opened.map(({ files }) => files)), unit: 'files' },
    { name: 'first bill over a slow network', value: median(opened.map(({ time }) => time)), unit: 's' },
  ]
}

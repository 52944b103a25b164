import { openScreen } from '../support/bill'
import { report } from '../support/measure'
import { test } from '../support/practice'
import { signIn } from '../support/signIn'

/** A network as bad as in a cellar: bytes per second, and milliseconds until a response begins. */
const network = { offline: false, downloadThroughput: 50_000, uploadThroughput: 50_000, latency: 400 }

test('the first bill after the installation, over a slow network', async ({ page, practice }) => {
  await signIn(page, practice)
  await page.waitForLoadState('networkidle')
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Network.enable')
  await devtools.send('Network.emulateNetworkConditions', network)
  let files = 0
  page.on('request', (request) => {
    if (/\.(js|css)$/.test(request.url())) files++
  })
  const begin = Date.now()
  await openScreen(page, 'stockInBill')
  await page.locator('article').first().click()
  await page.locator('.line-cell input').first().waitFor()
  report('from the home screen', (Date.now() - begin) / 1000, 's')
  report('files for it', files, 'files')
})

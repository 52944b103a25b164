import { gzipSync } from 'node:zlib'

const runs = 7
const kilobytes = (bytes) => bytes / 1024
const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

/** Opens the app as on a phone that has never seen it, until a user could type. */
async function start(browser, baseUrl, onResponse = () => {}) {
  const context = await browser.newContext({ viewport: { width: 375, height: 667 }, isMobile: true })
  const page = await context.newPage()
  page.on('response', onResponse)
  const begin = performance.now()
  await page.goto(baseUrl, { waitUntil: 'commit' })
  await page.getByPlaceholder('请输入账号').click()
  const time = performance.now() - begin
  await page.waitForLoadState('networkidle')
  await context.close()
  return time
}

export async function bench({ browser, baseUrl }) {
  const loaded = { script: [], stylesheet: [] }
  await start(browser, baseUrl, (response) => {
    loaded[response.request().resourceType()]?.push(response.body())
  })
  const size = async (kind, measure) =>
    kilobytes((await Promise.all(loaded[kind])).reduce((sum, body) => sum + measure(body), 0))
  const raw = (body) => body.length
  const compressed = (body) => gzipSync(body).length

  const times = []
  for (let index = 0; index < runs; index++) times.push(await start(browser, baseUrl))
  return [
    { name: 'script until sign-in', value: await size('script', raw), unit: 'KB' },
    {
      name: 'script until sign-in, compressed',
      value: await size('script', compressed),
      unit: 'KB',
      aim: 130,
    },
    { name: 'style until sign-in', value: await size('stylesheet', raw), unit: 'KB' },
    {
      name: 'style until sign-in, compressed',
      value: await size('stylesheet', compressed),
      unit: 'KB',
      aim: 40,
    },
    { name: `from navigation to sign-in, median of ${runs}`, value: median(times), unit: 'ms' },
  ]
}

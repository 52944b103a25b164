import { button, closeAlert, services } from './support/bill'
import { openTransfers } from './support/centreTransfers'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

const loading = '加载中...'

test('the user can go back while a lookup loads, and nothing opens afterwards', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await button(page, '采购入库单').click()
  await page.locator('article').first().click()
  await expect(page.getByText(/^明细：\d/)).toBeVisible()

  await practice.delay({ verb: 'GET', path: '/businessTypes' }, 3000)
  await page.getByText('单据类型', { exact: true }).click()
  await expect(page.getByText(loading)).toBeVisible()
  await button(page, '返回').click()
  // The question can be answered at once, although the request is still pending.
  await button(page, '确认').click({ timeout: 2000 })
  await expect(page).toHaveURL(/#\/stockInBill$/)
  await expect(page.getByText(loading)).toBeHidden()
  await expect(page.locator('.popup-page')).toHaveCount(0)
})

test('the loading indicator appears once for slow requests in a row, and never for quick ones', async ({
  page,
  practice,
}) => {
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await signIn(page, practice)
  const app = await services(page)
  const appearances = (...times: [request: number, pause: number]) =>
    app.evaluate(async ({ $qyLoading }, [ms, between]) => {
      const pause = (time: number) => new Promise((done) => setTimeout(done, time))
      let count = 0
      let wasSeen = false
      const watch = setInterval(() => {
        const { display, opacity } = getComputedStyle(document.querySelector('.van-toast') as Element)
        const isSeen = display !== 'none' && Number(opacity) > 0.5
        if (isSeen && !wasSeen) count++
        wasSeen = isSeen
      })
      for (let request = 0; request < 2; request++) {
        $qyLoading()
        await pause(ms)
        $qyLoading.close()
        await (between ? pause(between) : undefined)
      }
      await pause(1000)
      clearInterval(watch)
      return count
    }, times)
  await expect(page.locator('.van-toast')).toBeHidden()
  // A busy machine can make a quick request slow, but not each time.
  await expect.poll(() => appearances(200, 300)).toBe(0)
  await expect.poll(() => appearances(700, 0)).toBe(1)
})

test('waits for a long bill as long as more of it arrives', async ({ page, practice }) => {
  await page.clock.install()
  await openTransfers(page, practice)
  const network = await page.context().newCDPSession(page)
  const conditions = { offline: false, latency: 0, downloadThroughput: 50_000, uploadThroughput: -1 }
  await network.send('Network.emulateNetworkConditions', conditions)
  await page.locator('article').last().click()
  for (let part = 0; part < 3; part++) {
    await page.waitForTimeout(1500)
    await expect(page.getByText(loading)).toBeVisible()
    await page.clock.fastForward(50_000)
  }
  await expect(page.getByText('明细：500')).toBeVisible()
})

test('a list says that it is empty only after loading, and offers to retry after a failure', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  const empty = page.getByText('暂无可查看的订单')
  const list = { verb: 'POST', path: '/stockinbills/users/' } as const
  await practice.delay(list, 1500)
  await practice.refuse(list, { message: '网络繁忙' })
  await button(page, '采购入库单').click()
  await expect(page.getByText(loading)).toBeVisible()
  await expect(empty).toBeHidden()
  await expect(page.getByText('网络繁忙')).toBeVisible()
  await button(page, '确认').click()
  await expect(empty).toBeHidden()
  await page.getByText('请求失败，点击重新加载').click()
  await expect(page.locator('article').first()).toBeVisible()
})

test("a tap shows an error if the code of its screen can't be loaded", async ({ page, practice }) => {
  await signIn(page, practice, { server: 'cld' })
  await page.route(/\.(js|vue|ts)\b/, (route) => route.abort())
  await button(page, '中心采购入库单').click()
  await closeAlert(page, '请求失败！')
  await expect(page).toHaveURL(/#\/main\/home$/)
})

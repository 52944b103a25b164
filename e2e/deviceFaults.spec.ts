import type { Page } from '@playwright/test'
import { act, answer, button, closeAlert, lineOf, loseAnswer, rowOf, weigh } from './support/bill'
import { openTransfer } from './support/centreTransfers'
import { openSection } from './support/gallery'
import { openNotification } from './support/notifications'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const tiles = (page: Page) => page.locator('.photo-tiles .picture')
const attach = (page: Page, name: string, content = Buffer.from(name)) =>
  page.locator('input[type=file]').setInputFiles({ name, mimeType: 'image/png', buffer: content })

const dataOf = (content: string) => expect.stringContaining(Buffer.from(content).toString('base64'))

test('replaces an attachment although the first upload never arrived', async ({ page, practice }) => {
  const open = () => page.locator('.van-cell').getByText('附件上传').click()
  const save = () => button(page, '保存').click()
  await openSection(page, 'BillPopups')
  await open()
  await attach(page, 'old.png')
  await save()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(tiles(page)).toHaveCount(0)
  await expect(page.locator('.van-toast')).toBeHidden()

  const replace = async (name: string) => {
    await page.locator('.van-popup').getByRole('button', { name: '删除' }).click()
    await attach(page, name)
  }
  // On a bad network, even the list of pictures may fail to load.
  const saveAtLast = async (name: string) => {
    await page.route(/uploadPictures/, (route) => route.abort(), { times: 1 })
    await save()
    await closeAlert(page, '请求失败！')
    await save()
    await expect(page.getByText('保存成功')).toBeVisible()
    const sent = await practice.requests({ path: '/uploadPictures' })
    expect(sent.at(-1)?.body).toMatchObject({ 'input_files[]': [dataOf(name)] })
    await expect(page.locator('.van-toast')).toBeHidden()
  }
  await open()
  await replace('new.png')
  await saveAtLast('new.png')

  await page.route(/getAnnex/, (route) => route.abort(), { times: 1 })
  await open()
  await closeAlert(page, '请求失败！')
  await attach(page, 'another.png')
  await saveAtLast('another.png')
})

test('stores a picture that was attached after an upload without an answer', async ({ page, practice }) => {
  await openSection(page, 'BillPopups')
  await page.locator('.van-cell').getByText('附件上传').click()
  await attach(page, 'one.png')
  await loseAnswer(page, 'POST', /uploadPictures/)
  await button(page, '保存').click()
  await closeAlert(page, '请求失败！')
  await attach(page, 'two.png')
  await button(page, '保存').click()
  await answer(page, '新增的图片是刚才上传的吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  const sent = await practice.requests({ path: '/uploadPictures' })
  expect(sent.map(({ body }) => body)).toMatchObject([
    { 'input_files[]': [dataOf('one.png')] },
    { 'input_files[]': [dataOf('two.png')] },
  ])
})

async function openPictures(page: Page, practice: Practice, title = '中心采购入库单'): Promise<void> {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await button(page, title).click()
  await page.locator('article').first().click()
  await expect(page.getByText(/^明细：\d/)).toBeVisible()
  await page.getByText('更多', { exact: true }).first().click()
  if (title === '中心采购入库单') await page.getByText('附件', { exact: true }).click()
}

for (const [title, question, sent] of [
  ['中心采购入库单', undefined, ['POST', 'POST']],
  // This bill takes one picture, so the first one is deleted.
  ['中心统配出库单', '新增的图片是刚才上传的吗?', ['POST', 'DELETE', 'POST']],
] as const) {
  test(`attaches another picture to a ${title} after an upload without an answer`, async ({
    page,
    practice,
  }) => {
    await openPictures(page, practice, title)
    await loseAnswer(page, 'POST', /hsm\/upload/)
    await attach(page, 'one.png')
    await closeAlert(page, '请求失败！')
    await attach(page, 'two.png')
    if (question) await answer(page, question)
    const requests = () => practice.requests({ path: '/hsm/' })
    await expect.poll(async () => (await requests()).map(({ verb }) => verb)).toEqual(sent)
    expect((await requests()).at(-1)?.body).toMatchObject({ file: dataOf('two.png') })
  })
}

test("shows the attached picture, and neither adds one to a colleague's nor deletes his unseen", async ({
  page,
  practice,
}) => {
  await openPictures(page, practice, '中心统配出库单')
  const colleagueAttaches = (url: string) =>
    practice.change({ resource: 'distributionOutBills', bill: { images: [{ id: url, url }] } })
  const moved = page.getByText('图片已更新，请核对后再操作')
  const remove = async () => {
    await rowOf(page, '附件').getByRole('button', { name: '删除' }).click()
    await answer(page, '确定要删除附件吗?')
  }
  await colleagueAttaches('theirs.png')
  await attach(page, 'mine.png')
  await expect(moved).toBeVisible()
  await expect(moved).toBeHidden()
  await colleagueAttaches('better.png')
  await remove()
  await expect(moved).toBeVisible()
  expect(await practice.requests({ path: '/hsm/' })).toHaveLength(0)
  await remove()
  await page.locator('input[type=file]').setInputFiles('docs/home.png')
  await button(page, '查看').last().click()
  await expect(page.locator('.van-image-preview img')).toBeVisible()
})

test('asks for no save after a picture was deleted', async ({ page, practice }) => {
  await openPictures(page, practice)
  await attach(page, 'wrong.png')
  await page.locator('.photo-tiles').getByRole('button', { name: '删除' }).click()
  await answer(page, '确定要删除附件吗?')
  await expect(tiles(page)).toHaveCount(0)
  await button(page, '返回').last().click()
  await expect(page.getByText('附件上传')).toBeHidden()
  await button(page, '返回').click()
  await expect(page.locator('article').first()).toBeVisible()
})

test('gives up a stalled upload, but not a slow one', async ({ page, practice }) => {
  await page.clock.install()
  await openPictures(page, practice)
  await page.evaluate(() => {
    const { send } = XMLHttpRequest.prototype
    XMLHttpRequest.prototype.send = function (content) {
      this.upload.addEventListener('progress', ({ loaded }) => (document.title = String(loaded)))
      send.call(this, content)
    }
  })
  const network = await page.context().newCDPSession(page)
  const conditions = { offline: false, latency: 0, downloadThroughput: -1, uploadThroughput: 100_000 }
  await network.send('Network.emulateNetworkConditions', conditions)

  await attach(page, 'slow.png', Buffer.alloc(400_000))
  for (let part = 0; part < 3; part++) {
    const before = await page.title()
    await expect(page).not.toHaveTitle(before)
    await page.clock.fastForward(50_000)
  }
  await expect(tiles(page)).toHaveCount(1)

  await page.route(/hsm\/upload/, () => {})
  await attach(page, 'stuck.png')
  await expect(page.getByText('加载中...')).toBeVisible()
  await page.clock.fastForward(60_000)
  await closeAlert(page, '请求失败！')
  await page.goBack()
  await expect(page.getByText('附件上传')).toBeHidden()
})

async function openAcceptance(page: Page, practice: Practice) {
  await practice.settings({ rights: { 'distributionInBill.SysOpenAcceptGroup': true } })
  await signIn(page, practice)
  await button(page, '统配入库单').click()
  await page.locator('article').first().click()
  // The list has a button with the same name, so this waits for the bill.
  await expect(page.getByText('明细：8')).toBeVisible()
  await button(page, '验收').click()
  const lines = page.locator('.acceptance')
  // Waits for the page's own requests, before the test makes others fail.
  await expect(lines.first()).toBeVisible()
  const photograph = async () => {
    await lines.first().getByRole('button', { name: '拍照' }).click()
    await page.getByText('拍摄', { exact: true }).click()
  }
  return { lines, photograph }
}

test('stores each photo of an acceptance, whatever happens to its upload', async ({ page, practice }) => {
  const { photograph } = await openAcceptance(page, practice)
  for (const lost of [/groups/, /uploadDetailPictures/]) {
    await page.route(lost, (route) => route.abort(), { times: 1 })
    await photograph()
    await closeAlert(page, '请求失败！')
  }
  await practice.refuse({ path: '/uploadDetailPictures' }, { errorCode: '402' })
  await photograph()
  await closeAlert(page, '登录超时，请重新登录！')
  await expect(page.getByText('照片上传成功！')).toBeVisible()
  const { bills } = await practice.held('distributioninbills')
  expect(bills.flatMap(({ details }) => details.flatMap(({ images }) => images ?? []))).toHaveLength(2)
})

test('goes on after the camera returned no photo, and shrinks large photos', async ({ page, practice }) => {
  const { lines, photograph } = await openAcceptance(page, practice)

  await page.evaluate(() => {
    window.deviceShell.camera = { getPicture: () => Promise.reject('No Image Selected') }
  })
  await photograph()
  await page.evaluate(() => (window.deviceShell.camera = { getPicture: async () => '' }))
  await photograph()
  await expect(page.getByText('获取图片失败')).toBeVisible()
  expect(await practice.requests({ path: '/uploadDetailPictures' })).toEqual([])

  // A photo as large as a good camera takes it, in the requested quality.
  const size = await page.evaluate(() => {
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width: 4000, height: 3000 })
    const paper = canvas.getContext('2d')
    for (let spot = 0; spot < 60_000 && paper; spot++) {
      paper.fillStyle = `hsl(${spot % 360} 50% ${spot % 90}%)`
      paper.fillRect((spot * 7919) % 4000, (spot * 104_729) % 3000, 30, 20)
    }
    const [, picture = ''] = canvas.toDataURL('image/jpeg', 0.3).split(',')
    window.deviceShell.camera = { getPicture: async () => picture }
    return picture.length
  })
  const sizes = async () => {
    const sent = await practice.requests({ path: '/uploadDetailPictures' })
    return sent.map(({ body }) => String((body as { 'input_files[]': string[] })['input_files[]'][0]).length)
  }
  await photograph()
  await expect.poll(sizes).toEqual([expect.any(Number)])
  expect((await sizes())[0]).toBeLessThan(size / 4)
  // Canvases return this when they run out of memory.
  await page.evaluate(() => (HTMLCanvasElement.prototype.toDataURL = () => 'data:,'))
  await photograph()
  await expect.poll(async () => (await sizes())[1]).toBeGreaterThan(size)
  await expect(page.getByText('照片上传成功！')).toBeVisible()

  // Declining a question doesn't end the acceptance.
  await practice.refuse({ m: 'accept' }, { errorCode: 'isToContinue', message: '库存不足' })
  const accept = () => lines.first().getByRole('button', { name: '验收' }).click()
  await accept()
  await answer(page, '库存不足', '取消')
  await accept()
  await expect(page.getByText('验收成功')).toBeVisible()
})

test('ignores a code from a camera that answers after its user has gone back', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '盘点单').click()
  await page.locator('article', { hasText: '厨房库' }).click()
  await button(page, '扫码').click()
  await page.evaluate(() => {
    const answer = new Promise<string>((resolve) =>
      document.addEventListener('late', () => resolve('6904001000000')),
    )
    window.deviceShell.barcodeScanner = { scan: () => answer }
  })
  await button(page, '扫码').last().click()
  await page.goBack()
  await expect(page.locator('.popup-page')).toHaveCount(0)

  await button(page, '扫码').click()
  await page.evaluate(() => {
    document.dispatchEvent(new Event('late'))
    window.deviceShell.barcodeScanner = { scan: async () => '6904002000000' }
  })
  await button(page, '扫码').last().click()
  await expect(rowOf(page, '品项名称：')).toContainText('蚝油')
  await expect(page.locator('.popup-page')).toHaveCount(2)
})

test('saves a stocktake whose voice upload never succeeds, and says so', async ({ page, practice }) => {
  await page.clock.install()
  await signIn(page, practice)
  await button(page, '盘点单').click()
  await page.locator('article', { hasText: '厨房库' }).click()
  await page.evaluate(() => (window.deviceShell.uploader = { send: () => new Promise(() => {}) }))
  await button(page, '语音盘点').click()
  const hold = button(page, '按住说话')
  await hold.dispatchEvent('touchstart')
  await button(page, '松开盘点').dispatchEvent('touchend')
  await expect(page.getByText('盘点语音解析中...')).toBeVisible()
  await button(page, '返回').last().click()
  await expect(page.getByText('加载中...')).toBeVisible()

  await page.clock.runFor(60_000)
  await closeAlert(page, '网络异常')
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
})

test('neither a silent scale nor one out of reach blocks a bill, or lets it be sent twice', async ({
  page,
  practice,
}) => {
  await page.clock.install()
  await openTransfer(page, practice)
  await page.evaluate(() => {
    const { bluetooth } = window.deviceShell
    const stopScan = bluetooth?.stopScan
    if (bluetooth && stopScan)
      bluetooth.stopScan = () => new Promise(() => void (bluetooth.stopScan = stopScan))
  })
  await lineOf(page, '土豆').getByRole('button', { name: '称重' }).click()
  await page.locator('.van-switch').click()
  await button(page, '搜索').last().click()
  // The app gives the scale up after a while: a slow machine must not take that long.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 6000))
  await expect(page.getByText('搜索中...')).toBeVisible()
  await page.goBack()
  await page.clock.runFor(500)
  await expect(page.getByText('搜索中...')).toBeHidden()
  await page.goBack()
  await page.clock.resume()
  await weigh(page, '土豆', 12.5)

  await practice.delay({ verb: 'PUT' }, 3000)
  await act(page, '保存', '确定要保存该单据吗？')
  await expect(page.getByText('加载中...')).toBeVisible()
  await page.evaluate(() => window.playedDevices.scale.breakLink())
  await expect(page.getByText('断开连接!')).toBeVisible()
  await openNotification(page)
  await page.clock.runFor(1500)
  await expect(page.getByText('加载中...')).toBeVisible()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(page).toHaveURL(/#\/main\/home$/)
})

import type { Page } from '@playwright/test'
import {
  act,
  amountOf,
  answer,
  button,
  confirmPicked,
  loseAnswer,
  openPair,
  pick,
  pickAmount,
  press,
  rowOf,
  scan,
  type,
} from './support/bill'
import { openNotification } from './support/notifications'
import { expect, test, type Practice } from './support/practice'
import { enterPassword, signIn } from './support/signIn'

const cards = (page: Page) => page.locator('article')
const held = async (practice: Practice, resource: string) => (await practice.held(resource)).bills

async function openList(page: Page, practice: Practice, name: string, isCloud = false): Promise<void> {
  await signIn(page, practice, isCloud ? { server: 'cld', account: 'center' } : {})
  await button(page, name).click()
  await expect(cards(page).first()).toBeVisible()
}

async function openBill(page: Page, practice: Practice, name: string, isCloud = false): Promise<void> {
  await openList(page, practice, name, isCloud)
  await cards(page).first().click()
  await expect(page.getByText(/^明细：\d/)).toBeVisible()
}

async function fillTransfer(page: Page): Promise<void> {
  await rowOf(page, '出库仓库').click()
  await pick(page, '干调库')
  await rowOf(page, '入库仓库').click()
  await pick(page, '蔬菜库')
  await button(page, '添加品项').click()
  await pickAmount(page, '上海青', '5')
}

async function beginTransfer(page: Page, practice: Practice): Promise<void> {
  await openList(page, practice, '中心内调拨单', true)
  await button(page, '添加单据').click()
  await fillTransfer(page)
  await button(page, '确定').click()
}

const newTransfer = /\/centerInside4cld\?/
const make = (page: Page) => act(page, '生成单据', '确定生成单据吗?')

/** Creates a bill whose response is lost; the user sees an error. */
async function loseMaking(page: Page, path = newTransfer): Promise<void> {
  await loseAnswer(page, 'POST', path)
  await make(page)
  await answer(page, '请求失败！')
}

async function signInAgain(page: Page): Promise<void> {
  await answer(page, '登录超时，请重新登录！')
  await enterPassword(page)
  await expect(page.getByPlaceholder('请输入密码')).toBeHidden()
}

test('saves corrections made after a lost response into the new bill', async ({ page, practice }) => {
  await beginTransfer(page, practice)
  await loseMaking(page)
  await type(amountOf(page, '上海青'), '7')
  await make(page)
  await expect(page).toHaveURL(/centerInside4cldDetails\?orderId=/)
  await expect(amountOf(page, '上海青')).toHaveValue('7')
  const bills = await held(practice, 'centerInside4cld')
  expect(bills).toHaveLength(5)
  expect(bills.at(-1)?.details).toMatchObject([{ busUnitInAmount: 7 }])
})

test('a notification tapped while a bill is being created opens over that bill, even if its screen loads slowly', async ({
  page,
  practice,
}) => {
  await beginTransfer(page, practice)
  await practice.delay({ verb: 'POST', path: '/centerInside4cld' }, 500)
  await page.route(/\.(js|vue|ts)\b/, async (route) => {
    await page.waitForTimeout(500)
    await route.fallback()
  })
  const making = page.waitForRequest(newTransfer)
  await make(page)
  await making
  await openNotification(page)
  await expect(page).toHaveURL(/#\/main\/home$/)
  await page.goBack()
  await expect(page).toHaveURL(/centerInside4cldDetails\?orderId=/)
})

test('a notification that replaces a message about a new bill stays open', async ({ page, practice }) => {
  await beginTransfer(page, practice)
  await page.route(newTransfer, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, json: { ...(await response.json()), data: {} } })
  })
  await make(page)
  await expect(page.getByText('服务器没有返回新的单据，请在列表中查看')).toBeVisible()
  await openNotification(page)
  await expect(page.getByText('单据类型')).toBeVisible()
  await page.waitForTimeout(500)
  await expect(page).toHaveURL(/#\/main\/home$/)
})

for (const { name, resource, header, house } of [
  { name: '部门领用单', resource: 'departmentReceive', header: { 部门: '热菜部' }, house: '厨房库' },
  {
    name: '内部调拨单',
    resource: 'insideMoveBill',
    header: { 出库仓库: '厨房库', 入库仓库: '冷冻库' },
  },
  { name: '调拨申请单', resource: 'shopmoveapplybills', header: { 调出机构: '河滨广场店' } },
]) {
  test(`saves goods added after a lost response into the new bill: ${name}`, async ({ page, practice }) => {
    await openList(page, practice, name)
    const count = (await held(practice, resource)).length
    await button(page, '添加单据').click()
    for (const [label, entry] of Object.entries(header)) {
      await rowOf(page, label).click()
      await pick(page, entry)
    }
    const add = async (goods: string, amount: string) => {
      await button(page, '添加品项').click()
      if (house) {
        await button(page, '添加仓库').click()
        await pick(page, house)
      }
      await pickAmount(page, goods, amount)
      await confirmPicked(page)
    }
    await add('上海青', '4')
    await loseMaking(page, new RegExp(`/${resource}\\b`))
    await add('土豆', '2')
    await make(page)
    await expect(page).toHaveURL(/Details\?orderId=/)
    await expect(amountOf(page, '上海青')).toHaveValue('4')
    await expect(amountOf(page, '土豆')).toHaveValue('2')
    const bills = await held(practice, resource)
    expect(bills).toHaveLength(count + 1)
    expect(bills.at(-1)?.details).toHaveLength(2)
  })
}

test('shows a bill in the list whose response was lost', async ({ page, practice }) => {
  await beginTransfer(page, practice)
  await loseMaking(page)
  await page.goBack()
  await answer(page, /是否生成单据/, '取消')
  await expect(cards(page)).toHaveCount(5)
})

test('creates one bill, although its response is lost and the sign-in expires', async ({
  page,
  practice,
}) => {
  await beginTransfer(page, practice)
  await loseMaking(page)
  await practice.refuse({ path: '/centerInside4cld/users/' }, { errorCode: '402' })
  await button(page, '生成单据').click()
  await signInAgain(page)
  await make(page)
  await expect(page).toHaveURL(/centerInside4cldDetails\?orderId=/)
  expect(await held(practice, 'centerInside4cld')).toHaveLength(5)
})

test('keeps the content of an open popup while the user signs in again, and hides it from everybody else', async ({
  page,
  practice,
}) => {
  await openList(page, practice, '中心内调拨单', true)
  await button(page, '添加单据').click()
  await fillTransfer(page)
  const expire = async () => {
    await practice.refuse({ verb: 'POST', path: '/centerInside4cld' }, { errorCode: '402' })
    await page.getByPlaceholder('请输入搜索关键词').last().fill('土豆')
    await page.keyboard.press('Enter')
  }
  await expire()
  await signInAgain(page)
  await expect(page.locator('.picker-row', { hasText: '土豆' })).toBeVisible()
  await page.getByPlaceholder('请输入搜索关键词').last().fill('')
  await page.keyboard.press('Enter')
  await expect(page.locator('.picker-row', { hasText: '上海青' }).locator('strong').first()).toHaveText('5')

  await expire()
  await answer(page, '登录超时，请重新登录！')
  // The back key doesn't lead to the waiting screen.
  await page.goBack()
  await page.getByPlaceholder('请输入账号').fill('admin')
  await enterPassword(page)
  await expect(page).toHaveURL(/main\/home/)
  await expect(page.locator('.picker-row')).toHaveCount(0)
})

test('keeps a list and its ticks while the user signs in again', async ({ page, practice }) => {
  await signIn(page, practice)
  await practice.refuse({ verb: 'POST', path: '/otherOutBills' }, { errorCode: '402' })
  await button(page, '其他出库单').click()
  await answer(page, '登录超时，请重新登录！')
  await expect(cards(page).first()).toBeVisible()
  await button(page, '批量操作').click()
  const ticked = cards(page).first().getByRole('checkbox')
  await cards(page).first().click()
  await expect(ticked).toBeChecked()
  await practice.refuse({ verb: 'PUT', path: '/otherOutBills' }, { errorCode: '402' })
  await button(page, '批量审核').click()
  await button(page, '确认').last().click()
  await answer(page, '登录超时，请重新登录！')
  await expect(page).toHaveURL(/#\/otherOut$/)
  await expect(ticked).toBeChecked()
  await page.goBack()
  await expect(page).toHaveURL(/main\/home/)
})

test('keeps the buttons of a bill after its user has signed in again', async ({ page, practice }) => {
  const rights = { 'shopStockInBill.sysEnableApproval': true, 'shopStockInBill.billMemoRequired': false }
  await practice.settings({ rights })
  await openBill(page, practice, '采购入库单')
  const buttons = page.locator('.bill-btn button')
  await expect(buttons.first()).toBeVisible()
  const before = await buttons.allTextContents()
  await practice.refuse({ verb: 'PUT', path: '/stockinbills' }, { errorCode: '402' })
  await act(page, '保存', '确定要保存该单据吗?')
  await answer(page, '登录超时，请重新登录！')
  // The on-premises server knows the device and signs in silently.
  await expect(page).toHaveURL(/stockInBillDetails/)
  await expect(buttons.first()).toBeVisible()
  expect(await buttons.allTextContents()).toEqual(before)
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
})

/** Lets the server process the next such request, but delays the response. */
async function answerLate(page: Page, path: RegExp): Promise<void> {
  await page.route(path, async (route) => {
    if (route.request().method() !== 'POST') return route.fallback()
    const response = await route.fetch()
    await new Promise((done) => setTimeout(done, 1500))
    await route.fulfill({ response })
  })
}

async function beginCount(page: Page): Promise<void> {
  await rowOf(page, '盘点仓库').click()
  await pick(page, '蔬菜库')
  await rowOf(page, '盘点分类').click()
  await pick(page, '周盘')
}

test('blocks the back key while a bill is being created, even if leaving it asks no question', async ({
  page,
  practice,
}) => {
  await openList(page, practice, '中心盘点单', true)
  await button(page, '添加单据').click()
  await beginCount(page)
  await answerLate(page, /\/centerCheckBill4cld\?/)
  await make(page)
  await expect(page.getByText('加载中...')).toBeVisible()
  await page.evaluate(() => history.back())
  await expect(page).toHaveURL(/centerCheckBill4cldDetails\?orderId=/)
})

test('asks before leaving a bill that was started on the home screen, and blocks the back key there too', async ({
  page,
  practice,
}) => {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.getByLabel('新建').click()
  await rowOf(page, '门店').click()
  await pick(page, '梧桐路店')
  await openPair(page, '蔬菜库', '厨房库')
  await pickAmount(page, '土豆', '5')
  await confirmPicked(page)
  await answerLate(page, /\/distributionOutBills\?/)
  await page.goBack()
  await answer(page, /是否生成单据/)
  await expect(page.getByText('加载中...')).toBeVisible()
  await page.evaluate(() => history.back())
  await expect(page).toHaveURL(/distributionOutBill4cldDetails\?orderId=/)
})

async function beginComparison(page: Page): Promise<void> {
  await page.getByPlaceholder('请输入名称').fill('冬季比价')
  await button(page, '导入单据').click()
  await page.locator('.import-page article').first().click()
  await button(page, '确认').click()
  await expect(page.locator('.import-page')).toHaveCount(0)
}

for (const { name, resource, begin, question = '确定生成单据吗?', isCloud } of [
  {
    name: '中心盘点单',
    resource: 'centerCheckBill4cld',
    begin: beginCount,
    isCloud: true,
  },
  {
    name: '盘点单',
    resource: 'checkbills',
    begin: async (page: Page) => {
      await rowOf(page, '盘点方案').click()
      await pick(page, '每日必盘')
    },
    question: '',
  },
  {
    name: '采购比价单',
    resource: 'stockPriceParity',
    begin: beginComparison,
  },
]) {
  test(`doesn't mistake an older bill of the same date for a new one that never arrived: ${name}`, async ({
    page,
    practice,
  }) => {
    // Comparisons are dated to the first day of a period.
    await practice.settings({ systemParams: { sysShopInWorkDate: 2 } })
    await openList(page, practice, name, isCloud)
    const count = (await held(practice, resource)).length
    await button(page, '添加单据').click()
    await begin(page)
    const making = page.getByRole('button', { name: /^生成/ })
    // The stored bill plays the part of one that the same user created elsewhere, while this
    // phone's request was lost.
    await loseAnswer(page, 'POST', new RegExp(`/${resource}\\?`))
    await making.click()
    if (question) await answer(page, question)
    await answer(page, '请求失败！')
    await making.click()
    await answer(page, /是刚才生成的吗/, '取消')
    if (question) await answer(page, question)
    await expect(page).toHaveURL(/Details\?orderId=/)
    expect(await held(practice, resource)).toHaveLength(count + 2)
  })
}

test('stores a value that was changed back to its first one after a lost response', async ({
  page,
  practice,
}) => {
  await practice.settings({ systemParams: { sysDefaultReceivingMode: 1 } })
  await openBill(page, practice, '统配入库单')
  const amount = amountOf(page, '土豆')
  const first = await amount.inputValue()
  const amounts = async () =>
    (await held(practice, 'distributioninbills')).at(-1)?.details.map((line) => Number(line.busUnitInAmount))
  const before = await amounts()
  await type(amount, '4')
  await loseAnswer(page, 'PUT', /m=modify/)
  await act(page, '保存', '确定要保存该单据吗?')
  await answer(page, '请求失败！')
  expect(await amounts()).not.toEqual(before)
  await type(amount, first)
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(await amounts()).toEqual(before)
})

test('keeps the refreshed books, although the response was lost', async ({ page, practice }) => {
  await openList(page, practice, '盘点单')
  await practice.change({ resource: 'checkbills', line: { accountAmount: 99 } })
  await cards(page).first().click()
  await type(amountOf(page, '上海青'), '7')
  await loseAnswer(page, 'PUT', /m=refreshBill/)
  await act(page, '刷新账存', '确定要刷新账存吗?')
  await answer(page, '请求失败！')
  const booked = async () =>
    (await held(practice, 'checkbills')).at(-1)?.details.map((line) => line.accountAmount)
  const refreshed = await booked()
  await type(amountOf(page, '上海青'), '8')
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功').last()).toBeVisible()
  expect(refreshed).not.toContain(99)
  expect(await booked()).toEqual(refreshed)
})

test('mentions no unsaved changes if nothing was changed', async ({ page, practice }) => {
  await practice.settings({ rights: { 'shopStockInBill.billMemoRequired': false } })
  await openBill(page, practice, '采购入库单')
  await loseAnswer(page, 'PUT', /m=editAndCheck/)
  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '请求失败！')
  await button(page, '审核').click()
  await answer(page, '单据状态已改变，请核对后再操作')
  await expect(page.getByText('已审核').first()).toBeVisible()
})

test('creates one copy and one picture if the sign-in expires before they are shown', async ({
  page,
  practice,
}) => {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.goto('/#/stockInBill4cld')
  await page.locator('article').first().click()
  await expect(page.getByText('明细：2')).toBeVisible()
  const count = (await held(practice, 'stockInBill')).length
  const expire = () => practice.refuse({ verb: 'GET', path: '/stockInBill/bill' }, { errorCode: '402' })

  const copy = async () => {
    await button(page, '复制').click()
    await answer(page, '确定要复制该单据吗？')
  }
  // The sign-in expires when the copy is read, not when the bill is read before copying it.
  await page.route(/m=copy/, (route) => expire().then(() => route.fallback()), { times: 1 })
  await copy()
  await signInAgain(page)
  await copy()
  await expect(page.getByText('复制成功')).toBeVisible()
  expect(await held(practice, 'stockInBill')).toHaveLength(count + 1)

  await page.getByText('更多', { exact: true }).click()
  await page.getByText('附件', { exact: true }).click()
  // The same file both times, with the same date.
  const attach = () => page.locator('input[type=file]').setInputFiles('docs/home.png')
  await expire()
  await attach()
  await signInAgain(page)
  await attach()
  await expect(page.locator('.photo-tiles .picture')).toHaveCount(1)
})

for (const [name, resource] of [
  ['采购申请单', 'stockApplies'],
  ['采购订货单', 'stockOrder'],
] as const) {
  test(`copies a bill once, although the response doesn't name the copy: ${name}`, async ({
    page,
    practice,
  }) => {
    await openBill(page, practice, name)
    const count = (await held(practice, resource)).length
    await page.route(/m=copy/, async (route) => {
      await route.fetch()
      await route.fulfill({ json: { result: true } })
    })
    await act(page, '复制', '确定要复制该单据吗?')
    await expect(page.getByText('复制成功')).toBeVisible()
    expect(await held(practice, resource)).toHaveLength(count + 1)
  })
}

for (const { name, resource, department } of [
  { name: '其他出库单', resource: 'otherOutBills' },
  { name: '部门领用单', resource: 'departmentReceive', department: '热菜部' },
]) {
  test(`counts each code in the warehouse where it was scanned, and keeps what a half-lost save has stored: ${name}`, async ({
    page,
    practice,
  }) => {
    await openList(page, practice, name)
    await button(page, '添加单据').click()
    if (department) {
      await rowOf(page, '部门').click()
      await pick(page, department)
    }
    await button(page, '红外扫码').click()
    const counted = page.locator('.counted', { hasText: '土豆' }).locator('input').first()
    await scan(page, '6901101000000')
    await expect(counted).toHaveValue('1')
    await button(page, '切换').click()
    await scan(page, '6901101000000')
    await loseAnswer(page, 'POST', new RegExp(`/${resource}\\?`))
    await answer(page, '是否保存?')
    await answer(page, '请求失败！')
    await scan(page, '6901101000000')
    await expect(page.getByText('请选择仓库').last()).toBeVisible()
    await pick(page, '冷冻库')
    await scan(page, '6902001000000')
    await button(page, '保存').last().click()
    await answer(page, '确定要保存该单据吗?')
    await expect(page).toHaveURL(/Details\?orderId=/)
    await expect(amountOf(page, '土豆')).toHaveValue('2')
    await expect(amountOf(page, '猪五花肉')).toHaveValue('1')
  })
}

test('keeps the counts when the sign-in expires, and accepts codes again after a search is cleared', async ({
  page,
  practice,
}) => {
  await openList(page, practice, '其他出库单')
  const count = (await held(practice, 'otherOutBills')).length
  await button(page, '添加单据').click()
  await button(page, '红外扫码').click()
  const counted = page.locator('.counted', { hasText: '土豆' }).locator('input').first()
  await scan(page, '6901101000000')
  await expect(counted).toHaveValue('1')
  await page.getByPlaceholder(/搜索/).last().fill('土豆')
  await scan(page, '6901101000000')
  await expect(page.getByText('正在输入，刚才的扫码无效')).toBeVisible()
  await page.locator('.van-field__clear').last().click()
  await scan(page, '6901101000000')
  await expect(counted).toHaveValue('2')

  await practice.refuse({ verb: 'POST', path: '/otherOutBills' }, { errorCode: '402' })
  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await answer(page, '登录超时，请重新登录！')
  await expect(amountOf(page, '土豆')).toHaveValue('2')
  await make(page)
  await expect(page).toHaveURL(/otherOutDetails/)
  await expect(amountOf(page, '土豆')).toHaveValue('2')
  expect(await held(practice, 'otherOutBills')).toHaveLength(count + 1)
})

for (const [name, resource, change, rights] of [
  ['门店订货单', 'shoporders', { progress: '1' }, {}],
  ['采购申请单', 'stockApplies', {}, { 'stockApplyBill.save': false }],
] as const) {
  test(`creating a plan from a bill that can't be changed doesn't save the bill: ${name}`, async ({
    page,
    practice,
  }) => {
    await practice.settings({ rights })
    await openList(page, practice, name)
    await practice.change({ resource, bill: change })
    await cards(page).first().click()
    await press(page, '存为常订品项方案')
    await button(page, '确定').click()
    await expect(page.getByText('保存成功')).toBeVisible()
    expect(await practice.requests({ m: 'modify' })).toHaveLength(0)
  })
}

test('leaving a screen cancels its pending reads', async ({ page, practice }) => {
  await signIn(page, practice)
  await page.getByText('报表', { exact: true }).click()
  await practice.delay({ path: '/scheme' }, 4000)
  await page.getByRole('button', { name: '当前库存报表' }).click()
  await expect(page.getByText('加载中...')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('加载中...')).toBeHidden({ timeout: 2000 })
})

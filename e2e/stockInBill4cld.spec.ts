import type { Page } from '@playwright/test'
import { amountOf, answer, button, closeAlert, lineOf, pick, rowOf, scan, type, weigh } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { enterPassword, signIn } from './support/signIn'

type Body = Record<string, object[] | null>

const potatoes = '6901101000000'
const saved = { verb: 'PUT', path: '/stockInBill/', m: 'modify' } as const

async function openList(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.goto('/#/stockInBill4cld')
  await expect(page.locator('article')).toHaveCount(4)
}

/** Opens the newest bill: frozen chicken in one warehouse, eggs in another. */
async function openBill(page: Page, practice: Practice): Promise<void> {
  await openList(page, practice)
  await page.locator('article').first().click()
  await expect(page.getByText('明细：2')).toBeVisible()
}

async function choose(page: Page, label: string, entry: string): Promise<void> {
  await page.getByText(label, { exact: true }).click()
  await pick(page, entry)
}

/** Picks potatoes in the open picker. */
async function pickPotatoes(page: Page, amount: string): Promise<void> {
  await page.locator('.picker-row', { hasText: '土豆' }).click()
  await button(page, amount).click()
  await button(page, '确定').click()
  await expect(page.getByText('选择品项')).toBeHidden()
}

test('filters the list and audits in a batch', async ({ page, practice }) => {
  await openList(page, practice)
  await button(page, '搜索').click()
  await page.getByText('仓库', { exact: true }).click()
  await expect(page.getByText('请先选择配送中心')).toBeVisible()
  await choose(page, '供货商', '永顺鲜肉批发')
  await button(page, '确定').click()
  await expect(page.locator('article')).toHaveCount(1)

  await button(page, '批量操作').click()
  await button(page, '批量审核').click()
  await expect(page.getByText('请选择要审核的单据')).toBeVisible()
  await button(page, '全选').click()
  const audit = async (choice: string) => {
    await button(page, '批量审核').click()
    await answer(page, '确定要审核已选择单据吗?')
    await page.locator('.van-action-sheet').getByText(choice, { exact: true }).click()
  }
  const readings = () => practice.requests({ verb: 'POST', path: '/stockInBill/users/' })
  const before = await readings()
  await practice.refuse({ m: 'batchCheck' })
  await audit('取消')
  await audit('未扫码品项数量为0')
  await answer(page, '操作失败')
  await audit('未扫码品项数量为0')
  await expect(page.locator('article', { hasText: '已审核' })).toHaveCount(1)
  // The list is read before each request, and again after a successful audit, but not after a cancelled
  // choice or a refusal.
  expect(await readings()).toHaveLength(before.length + 3)
  const [, sent] = await practice.requests({ m: 'batchCheck' })
  expect(sent?.query.unScanItemFlag).toBe('2')
  expect(Object.keys(sent?.body ?? {})).toEqual(['0'])
})

test('creates a bill from picked and scanned goods', async ({ page, practice }) => {
  await openList(page, practice)
  await practice.refuse({ path: '/stockInBill/function/0' })
  await button(page, '添加单据').click()
  await answer(page, '操作失败')
  await button(page, '生成单据').click()
  await expect(page.getByText('请先选择供货商!')).toBeVisible()
  await choose(page, '供货商', '青禾蔬菜合作社')

  await button(page, '生成单据').click()
  await choose(page, '添加入库仓库', '蔬菜库')
  await pickPotatoes(page, '5')
  await expect(amountOf(page, '土豆')).toHaveValue('5')

  await page.evaluate((code) => (window.playedDevices.cameraCode = code), potatoes)
  await button(page, '扫码添加').click()
  await button(page, '编辑品项').click()
  await expect(page.getByText('重复品项添加方式')).toBeVisible()
  await button(page, '继续').click()
  await button(page, '完成').click()
  await expect(button(page, '继续')).toBeHidden()
  await choose(page, '添加仓库', '干调库')
  await button(page, '完成').click()
  await button(page, '保存').click()
  await expect(page.getByText('编辑中心采购入库单明细-扫码')).toBeHidden()

  await button(page, '返回').click()
  await answer(page, '当前单据未生成')
  await practice.break({ verb: 'POST', path: '/accounts/c01/stockInBill' }, 'page')
  await answer(page, '确定生成单据吗?')
  await answer(page, '请求失败！')
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/stockInBill4cldDetails\?orderId=/)

  const posts = await practice.requests({ verb: 'POST', path: '/stockInBill' })
  expect(posts.findLast(({ path }) => path.endsWith('/stockInBill'))?.body).toMatchObject({
    detailAdd: [
      { busUnitInAmount: 7, inHouseDTO: { name: '蔬菜库' }, tax: 9 },
      { busUnitInAmount: 1, inHouseDTO: { name: '干调库' }, tax: 9 },
    ],
    details: [],
    houseDTO: { name: '蔬菜库' },
  })
  const lookups = await practice.requests({ path: '/suppliers' })
  expect(lookups.map(({ path }) => path.split('/')[2])).toEqual(['c01'])
})

test('edits a line, and audits with all questions', async ({ page, practice }) => {
  await practice.settings({ systemParams: { stockIn_resetBusDate: 1 } })
  await openBill(page, practice)
  await lineOf(page, '冻鸡腿').getByLabel('编辑').click()
  await type(rowOf(page, '不含运费非税金额').locator('input'), '600')
  await expect(rowOf(page, '非税单价').locator('input')).toHaveValue('10')
  await page.getByText('税率', { exact: true }).click()
  await page.getByText('13%', { exact: true }).click()
  await expect(rowOf(page, '含税金额')).toContainText('678')
  await button(page, '返回').last().click()

  await button(page, '添加品项').click()
  await button(page, '编辑品项').first().click()
  await pickPotatoes(page, '4')
  await expect(page.getByText('明细：3')).toBeVisible()

  const taxQuestion = '税额不一致，是否继续？'
  await practice.refuse({ m: 'examineBill' }, { errorCode: 'isToContinue4Tax', message: taxQuestion })
  await button(page, '审核').click()
  await page.getByText('审核但不重置业务日期').click()
  await answer(page, '确定要审核该单据吗？')
  await page.getByText('未扫码品项数量不变').click()
  await answer(page, taxQuestion)
  await expect(page.locator('.van-dialog')).toHaveCount(1)
  await answer(page, taxQuestion)
  await expect(button(page, '反审')).toBeVisible()
  // The audit saved first and then read the bill again, so the new line was stored once.
  await expect(page.getByText('明细：3')).toBeVisible()
  const [, audit] = await practice.requests({ m: 'examineBill' })
  expect(audit).toMatchObject({
    query: { resetFlag: '0' },
    body: { detailAdd: null, toContinue4Tax: '1', unScanItemFlag: '1', resetFlag: false },
  })

  await button(page, '反审').click()
  await answer(page, '确定要反审该单据吗？')
  await expect(button(page, '保存')).toBeVisible()
})

test('has nothing to save after a look at a line and a refused audit', async ({ page, practice }) => {
  await openBill(page, practice)
  const chicken = lineOf(page, '冻鸡腿').getByLabel('编辑')
  // Eggs have no production date of their own.
  for (const line of [lineOf(page, '鲜鸡蛋').getByLabel('编辑'), chicken]) {
    await line.click()
    await expect(rowOf(page, '生产日期')).toContainText('-')
    await button(page, '返回').last().click()
  }

  await practice.refuse({ m: 'examineBill' }, { message: '会计期间已关闭' })
  await button(page, '审核').click()
  await answer(page, '确定要审核该单据吗？')
  await page.getByText('未扫码品项数量不变').click()
  await closeAlert(page, '会计期间已关闭')
  expect(await practice.requests(saved)).toEqual([])

  // The preset production date counts once the user saves it.
  await chicken.click()
  await button(page, '保存').last().click()
  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗？')
  await expect(page.getByText('保存成功')).toBeVisible()
  const [save] = await practice.requests(saved)
  expect(save?.body).toMatchObject({ detailMdf: [{ makeTime: expect.any(Number) as unknown }] })
  await page.goBack()
  await expect(page.locator('article').first()).toBeVisible()
})

test('keeps the total of an invoice, and the lines that came with the bill', async ({ page, practice }) => {
  await openList(page, practice)
  await page.locator('article').last().click()
  await type(amountOf(page, '土豆'), '7')
  await lineOf(page, '土豆').getByLabel('编辑').click()
  await type(rowOf(page, '不含运费含税金额').locator('input'), '100')
  await button(page, '返回').last().click()
  await amountOf(page, '土豆').focus()
  await amountOf(page, '土豆').blur()

  await button(page, '搜索品项').click()
  await button(page, '全选').click()
  await button(page, '删除').last().click()
  await answer(page, '非追加品项不能删除')
  await expect(lineOf(page, '土豆')).toHaveCount(2)
  await button(page, '保存').last().click()
  await expect(page.getByText('搜索品项')).toBeHidden()

  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗？')
  await expect(page.getByText('保存成功')).toBeVisible()
  const [save] = await practice.requests(saved)
  expect(save?.body).toMatchObject({
    detailMdf: [{ busUnitInAmount: 7, inMoneyWithTax: 100 }],
    detailDel: null,
  })
})

test('weighs, submits and gives back', async ({ page, practice }) => {
  await page.clock.install()
  await openBill(page, practice)
  await weigh(page, '鲜鸡蛋', 12.5)
  await expect(amountOf(page, '鲜鸡蛋')).toHaveValue('12.5')
  await button(page, '提交').click()
  await answer(page, '确定要提交该单据吗？')
  await expect(page.getByText('提交成功')).toBeVisible()
  const [save] = await practice.requests(saved)
  expect(save?.body).toMatchObject({ detailMdf: [{ busUnitInAmount: 12.5, inMoney: 120 }] })

  await button(page, '退回').click()
  await answer(page, '确定要退回该单据吗？')
  await expect(page.getByText('被退回')).toBeVisible()
})

test('receives deliveries with the handheld scanner', async ({ page, practice }) => {
  await openBill(page, practice)
  await button(page, '搜索品项').click()
  const prompt = page.getByText('当前入库仓库：冻品库')
  await button(page, '扫码').first().click()
  await expect(prompt).toBeVisible()
  await scan(page, '6902102000000')
  await page.getByText('累加数量').click()
  await expect(prompt).toBeVisible()
  await expect(lineOf(page, '冻鸡腿').last()).toContainText('已扫码')

  // The eggs are in another warehouse.
  await scan(page, '6902103000000')
  await expect(page.getByText('当前仓库无此品项！')).toBeVisible()
  await expect(prompt).toBeHidden()
  await button(page, '保存').last().click()
  await expect(page.getByText('搜索品项')).toBeHidden()
  await expect(amountOf(page, '冻鸡腿')).toHaveValue('62')
  await expect(amountOf(page, '鲜鸡蛋')).toHaveValue('80')
})

test('says so when a code is unknown, and adds no line', async ({ page, practice }) => {
  await openBill(page, practice)
  const nothing = { result: true, data: null, message: '' }
  await page.route(/scancode|centerInDetails/, (route) => route.fulfill({ json: nothing }))
  await button(page, '搜索品项').click()
  await button(page, '扫码').first().click()
  await scan(page, potatoes)
  await expect(page.getByText('当前仓库无此品项!')).toBeVisible()
  await button(page, '返回').last().click()

  await page.evaluate((code) => (window.playedDevices.cameraCode = code), potatoes)
  await button(page, '扫码添加').click()
  await button(page, '编辑品项').first().click()
  await expect(page.getByText('当前无此品项!')).toBeVisible()
  await button(page, '返回').last().click()

  await button(page, '添加品项').click()
  await button(page, '编辑品项').first().click()
  await expect(page.getByText('没有更多了')).toBeVisible()
})

test('keeps unsaved edits when a picture is attached', async ({ page, practice }) => {
  await openBill(page, practice)
  await type(amountOf(page, '冻鸡腿'), '7')
  // The header has folded to make room for the keyboard.
  await page.getByText('单据信息').click()
  await page.getByText('更多', { exact: true }).click()
  await page.getByText('附件', { exact: true }).click()
  const choosePicture = (name: string) =>
    page.locator('input[type=file]').setInputFiles({ name, mimeType: 'image/png', buffer: Buffer.from('x') })
  await choosePicture('bill.JPEG')
  await expect(page.getByText('图片类型必须是.gif,jpg,jpeg,png中的一种')).toBeVisible()
  // After an expired sign-in, the user doesn't have to choose the picture again.
  await practice.refuse({ verb: 'POST', path: 'upload' }, { errorCode: '402' })
  await choosePicture('bill.jpeg')
  await answer(page, '登录超时，请重新登录！')
  await enterPassword(page)
  await expect(button(page, '删除').last()).toBeVisible()
  await button(page, '返回').last().click()
  await expect(page.getByText('附件上传')).toBeHidden()
  await expect(amountOf(page, '冻鸡腿')).toHaveValue('7')

  await button(page, '返回').click()
  await answer(page, '当前单据已修改')
  await expect(page.locator('article')).toHaveCount(4)
  const [save] = await practice.requests(saved)
  expect(save?.body).toMatchObject({ detailMdf: [{ busUnitInAmount: 7 }], images: [{}] })
})

test("copies and deletes a bill, and keeps showing the old one if the copy can't be loaded", async ({
  page,
  practice,
}) => {
  await openBill(page, practice)
  const number = (await page.locator('h1').textContent()) ?? ''
  const copy = async () => {
    await button(page, '复制').click()
    await answer(page, '确定要复制该单据吗？')
  }
  await practice.refuseAfterwards(page, '/stockInBill/bill', 1)
  await copy()
  await answer(page, '操作失败')
  await expect(page.getByText('复制成功，请在列表中查看')).toBeVisible()
  await type(amountOf(page, '冻鸡腿'), '9')
  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗？')
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(page.locator('h1')).toHaveText(number)
  const [save] = await practice.requests(saved)
  expect((save?.body as Body).detailMdf).toHaveLength(1)

  await copy()
  await expect(page.locator('h1')).not.toHaveText(number)
  await button(page, '删除').last().click()
  await answer(page, '确定要删除该单据吗?')
  await expect(page.locator('article')).toHaveCount(5)
})

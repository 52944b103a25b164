import type { Page } from '@playwright/test'
import {
  act,
  amountOf,
  answer,
  button,
  closeAlert,
  confirmPicked,
  lineOf,
  pick,
  pickAmount,
  rowOf,
  swipeAway,
  type,
} from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

// A storekeeper works on a bill while a colleague changes it on another phone.

const resource = 'otherOutBills'
const stored = async (practice: Practice, of = resource) => (await practice.held(of)).bills.at(-1)

async function openBill(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice)
  await button(page, '其他出库单').click()
  await page.locator('article').first().click()
  await expect(page.getByText(/^明细：\d/)).toBeVisible()
}

const save = (page: Page) => act(page, '保存', '确定要保存该单据吗?')

test("stores the other lines if a colleague has removed some goods, and audits no amount that the user hasn't seen", async ({
  page,
  practice,
}) => {
  await openBill(page, practice)
  const details = (await stored(practice))?.details.slice(0, 1)
  await practice.change({ resource, bill: { details, billMemo: '后门交货' } })
  await type(amountOf(page, '土豆'), '7')
  await swipeAway(page, '猪五花肉')
  await save(page)
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(await stored(practice)).toMatchObject({ billMemo: '后门交货', details: [{ busUnitOutAmount: 7 }] })

  await practice.change({ resource, line: { busUnitOutAmount: 300 } })
  const audit = () => act(page, '审核', '确定要审核该单据吗?')
  await audit()
  await closeAlert(page, /单据状态已改变，他人已修改：土豆 300千克/)
  await expect(amountOf(page, '土豆')).toHaveValue('300')
  await audit()
  await expect(page.getByText('审核成功')).toBeVisible()
})

test("keeps a colleague's changes, even if the user's screen is older", async ({ page, practice }) => {
  await page.clock.install()
  await openBill(page, practice)
  const corrected = { memo: '易碎', price: 5, outMoney: 15 }
  await practice.change({ resource, bill: { billMemo: '后门交货' }, line: corrected })
  await type(amountOf(page, '土豆'), '7')
  await swipeAway(page, '猪五花肉')
  await page.clock.fastForward(60_000)
  await save(page)
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(await stored(practice)).toMatchObject({
    billMemo: '后门交货',
    details: [{ busUnitOutAmount: 7, memo: '易碎', price: 5, outMoney: 35 }],
  })
})

test('says once that a bill has been deleted, and keeps the edits on the screen', async ({
  page,
  practice,
}) => {
  await openBill(page, practice)
  await type(amountOf(page, '土豆'), '7')
  const message = '单据不存在或已被删除'
  await practice.refuse({ path: `/${resource}/`, times: 10 }, { message })
  await save(page)
  await closeAlert(page, message)
  await expect(page.getByText('加载中...')).toBeHidden()
  await expect(page.getByText(message)).toBeHidden()
  await expect(amountOf(page, '土豆')).toHaveValue('7')
})

test('counts beside a colleague without a background save undoing his counts', async ({ page, practice }) => {
  const counts = 'centerCheckBill4cld'
  await page.clock.install()
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.goto(`/#/${counts}`)
  await page.locator('article', { hasText: '蔬菜库' }).click()
  await expect(page.getByText('明细：4')).toBeVisible()
  const isStored = (line: number, amount: number) =>
    expect
      .poll(async () => Number((await stored(practice, counts))?.details[line]?.busFactAmount1))
      .toBe(amount)
  const count = async (goods: string, digit: string) => {
    await lineOf(page, goods).getByRole('button', { name: '千克' }).click()
    await button(page, digit).click()
    await button(page, '收起键盘').click()
  }

  await practice.change({ resource: counts, bill: { billMemo: '两人盘点' } })
  await count('土豆', '7')
  await isStored(0, 127)
  const before = (await stored(practice, counts))?.details ?? []
  const corrected = before.map((line, index) => ({
    ...line,
    busFactAmount1: index ? line.busFactAmount1 : 8,
  }))
  await practice.change({ resource: counts, bill: { details: corrected } })
  await page.clock.fastForward(11_000)
  await count('洋葱', '5')
  await isStored(3, 5)
  expect(await stored(practice, counts)).toMatchObject({
    billMemo: '两人盘点',
    details: [{ busFactAmount1: 8 }, {}, {}, {}],
  })
})

test("doesn't audit ticked bills that have changed since the list was loaded", async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '其他出库单').click()
  await page.locator('article').first().waitFor()
  await button(page, '批量操作').click()
  await page.locator('article').first().click()
  await practice.change({ resource, bill: { billMemo: '后门交货' } })
  const audit = async () => {
    await button(page, '批量审核').click()
    await answer(page, '确定要审核所选单据?')
  }
  await audit()
  await closeAlert(page, '单据状态已改变，请核对后再操作')
  await expect(page.locator('article').first().getByRole('checkbox')).toBeChecked()
  expect((await stored(practice))?.billState).toBe(0)
  await audit()
  await expect.poll(async () => (await stored(practice))?.billState).toBe(1)
})

for (const [list, of, user, last] of [
  ['centerCheckBill4cld', 'centerCheckBill4cld', { server: 'cld', account: 'center' }, /^数量不变/],
  ['salesOut', 'salesout', {}, '确认'],
] as const) {
  test(`doesn't audit ticked bills that change while the user answers its last question: ${list}`, async ({
    page,
    practice,
  }) => {
    await signIn(page, practice, user)
    await page.goto(`/#/${list}`)
    await page.locator('article').first().waitFor()
    await practice.refuse({ m: 'batchCheck' }, { errorCode: 'otherCheck', message: '库存不足' })
    await button(page, '批量操作').click()
    await page.locator('article').first().click()
    await button(page, '批量审核').click()
    await answer(page, /确定要审核/)
    await expect(page.getByText(/^数量不变|库存不足，继续审核吗？/)).toBeVisible()
    await practice.change({ resource: of, bill: { billMemo: '后门交货' } })
    await page.getByRole('button', { name: last }).last().click()
    await closeAlert(page, '单据状态已改变，请核对后再操作')
  })
}

test('names the unsaved edits of a bill that a colleague has audited', async ({ page, practice }) => {
  await openBill(page, practice)
  await type(amountOf(page, '土豆'), '7')
  await swipeAway(page, '猪五花肉')
  await practice.change({ resource, bill: { billState: 1 } })
  await save(page)
  await closeAlert(page, /以下修改无法保存：\s*土豆 7千克、猪五花肉 删除/)
  await expect(page.getByText('已审核')).toBeVisible()
  await expect(button(page, '保存')).toHaveCount(0)
})

test('orders no goods of the old supplier from the new one, whoever has changed him', async ({
  page,
  practice,
}) => {
  const orders = 'stockOrder'
  await signIn(page, practice)
  await button(page, '采购订货单').click()
  await page.locator('article').first().click()
  const addOnions = async () => {
    await button(page, '添加品项').click()
    await button(page, '添加仓库').click()
    await pick(page, '厨房库')
    await pickAmount(page, '洋葱', '3')
    await confirmPicked(page)
  }
  await addOnions()
  const butcher = { id: 'p2', name: '川味肉类批发' }
  await practice.change({ resource: orders, bill: { supplierDTO: butcher, details: [] } })
  await save(page)
  await closeAlert(page, /以下修改无法保存：\s*洋葱 3千克\s*他人已保存：单据信息\s*请核对/)
  await expect(rowOf(page, '供货商')).toContainText('川味肉类批发')
  await expect(page.getByText('明细：0')).toBeVisible()

  await rowOf(page, '供货商').click()
  await pick(page, '青禾蔬菜合作社')
  await addOnions()
  const pork = {
    id: 'pork',
    goodsDTO: { id: '2101', name: '猪五花肉' },
    unitDTO: { name: '千克' },
    busUnitAmount: 5,
  }
  await practice.change({ resource: orders, bill: { details: [pork] } })
  await save(page)
  await closeAlert(page, '他人已保存：猪五花肉 5千克，请核对后再保存')
  await save(page)
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(await stored(practice, orders)).toMatchObject({
    supplierDTO: { name: '青禾蔬菜合作社' },
    details: [{ goodsDTO: { name: '洋葱' } }],
  })
})

test('names an unsaved amount of goods that a colleague has accepted meanwhile, and keeps the memo', async ({
  page,
  practice,
}) => {
  const receipts = 'distributioninbills'
  await page.clock.install()
  await signIn(page, practice)
  await button(page, '统配入库单').click()
  await page.locator('article').first().click()
  await type(amountOf(page, '三黄鸡'), '7')
  await lineOf(page, '三黄鸡').getByLabel('编辑').click()
  await page.getByPlaceholder('请输入备注').fill('破损')
  await button(page, '保存').last().click()
  await practice.change({ resource: receipts, line: { checkFlag: '1', checkAmount: 9, busUnitInAmount: 9 } })
  await page.clock.fastForward(60_000)
  await save(page)
  await closeAlert(page, /以下修改无法保存：\s*三黄鸡 7千克\s*请核对/)
  await save(page)
  await expect(page.getByText('保存成功')).toBeVisible()
  const line = (await stored(practice, receipts))?.details[2]
  expect(line).toMatchObject({ busUnitInAmount: 9, memo: '破损' })
})

test('shows that a colleague has issued goods meanwhile, before more can be issued', async ({
  page,
  practice,
}) => {
  const receipts = 'distributioninbills'
  await signIn(page, practice)
  await practice.change({ resource: receipts, bill: { billState: 1 } })
  await button(page, '统配入库单').click()
  await page.locator('article').first().click()
  await expect(page.getByText('明细：8')).toBeVisible()
  await practice.change({ resource: receipts, bill: { receiveState: 2 } })
  await button(page, '快速领用').click()
  await closeAlert(page, '单据状态已改变，请核对后再操作')
  await button(page, '快速领用').click()
  await expect(page.getByText('快速生成部门领用')).toBeVisible()
})

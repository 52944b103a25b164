import type { Page } from '@playwright/test'
import {
  act,
  answer,
  amountOf,
  button,
  lineOf,
  pick,
  pickAmount,
  putOnScale,
  rowOf,
  type,
} from './support/bill'
import { openNotification } from './support/notifications'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

const question = '是否关闭页面?'
const popup = (page: Page) => page.locator('.popup-page, .popup-panel, .popup-box').last()
const popups = (page: Page) => page.locator('.popup-page, .popup-panel, .popup-box')
const dialog = (page: Page) => page.locator('.van-dialog')

interface Kind {
  bill: string
  open(page: Page): Promise<unknown>
  /** Makes a change that would be lost. */
  work(page: Page): Promise<unknown>
}

const press = (name: string) => (page: Page) => button(page, name).first().click()

const kinds: Record<string, Kind> = {
  'a line editor': {
    bill: '采购入库单',
    open: press('编辑'),
    work: (page) => page.getByPlaceholder('请输入备注').last().fill('破损'),
  },
  'a line search': {
    bill: '采购入库单',
    open: press('搜索品项'),
    work: (page) => type(popup(page).locator('.line-cell input').first(), '9'),
  },
  'a goods picker': {
    bill: '门店订货单',
    async open(page) {
      await button(page, '添加品项').click()
      await button(page, '编辑品项').first().click()
    },
    async work(page) {
      await pickAmount(page, '小葱', '3')
      await page.goBack()
      await expect(page.locator('.keypad-keys')).toHaveCount(0)
    },
  },
  'a question for a text': {
    bill: '门店订货单',
    async open(page) {
      await button(page, '更多').click()
      await page.getByText('存为常订品项方案').click()
    },
    work: (page) => popup(page).locator('textarea').fill('早餐'),
  },
}

for (const [name, { bill, open, work }] of Object.entries(kinds)) {
  test(`going back asks before it closes ${name} with unsaved work, and only then`, async ({
    page,
    practice,
  }) => {
    await signIn(page, practice)
    await button(page, bill).first().click()
    await page.locator('article').first().click()
    await open(page)
    const count = await popups(page).count()
    await page.goBack()
    await expect(popups(page)).toHaveCount(count - 1)
    await expect(dialog(page)).toBeHidden()
    if (count > 1) await page.goBack()
    await expect(popups(page)).toHaveCount(0)

    await open(page)
    await work(page)
    await expect(dialog(page)).toBeHidden()
    for (const decline of [() => button(page, '取消').last().click(), () => page.goBack()]) {
      await page.goBack()
      await expect(page.getByText(question)).toBeVisible()
      await decline()
      await expect(dialog(page)).toBeHidden()
      await expect(popups(page)).toHaveCount(count)
    }
    await page.goBack()
    await answer(page, question)
    await expect(popups(page)).toHaveCount(count - 1)
  })
}

test('a notification asks before it closes a popup with unsaved work over a list, and leaves an idle one at once', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await button(page, '统配退货单').click()
  await button(page, '合批导入').click()
  await expect(popup(page)).toBeVisible()
  await openNotification(page)
  await expect(page).toHaveURL(/#\/main\/home$/)

  await button(page, '统配退货单').click()
  await button(page, '合批导入').click()
  await rowOf(page, '配送中心').click()
  await pick(page, '城东配送中心')
  await expect(page.getByText('明细：2')).toBeVisible()
  await type(amountOf(page, '土豆'), '11')
  await openNotification(page)
  await answer(page, question, '取消')
  await expect(amountOf(page, '土豆')).toHaveValue('11')
  await openNotification(page)
  await answer(page, question)
  await expect(page).toHaveURL(/#\/main\/home$/)
  await expect(popups(page)).toHaveCount(0)
})

test('a food sample is left without a question only if nothing has been filled in', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  const begin = async () => {
    await button(page, '菜品留样').click()
    await button(page, '添加留样').click()
    await expect(rowOf(page, '机构名称')).toContainText('店')
  }
  await begin()
  await openNotification(page)
  await expect(page).toHaveURL(/#\/main\/home$/)

  await begin()
  const amount = rowOf(page, '留样重量(克)').locator('input')
  await type(amount, '125')
  for (const leave of [() => openNotification(page), () => page.goBack()]) {
    await leave()
    await answer(page, question, '取消')
    await expect(amount).toHaveValue('125')
  }
  await openNotification(page)
  await answer(page, question)
  await expect(page).toHaveURL(/#\/main\/home$/)
})

test('the back key keeps the same data as the back arrow, and asks before it drops weights', async ({
  page,
  practice,
}) => {
  await page.clock.install()
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await button(page, '中心采购入库单').click()
  await page.locator('article').first().click()
  await lineOf(page, '鲜鸡蛋').getByRole('button', { name: '编辑' }).click()
  await page.getByPlaceholder('请输入备注').fill('破损')
  await page.goBack()
  await expect(popups(page)).toHaveCount(0)

  await putOnScale(page, '鲜鸡蛋', 12.5)
  await page.goBack()
  await answer(page, question, '取消')
  await expect(page.getByText('第1次')).toBeVisible()
  await page.goBack()
  await answer(page, question)
  await expect(popups(page)).toHaveCount(0)

  await act(page, '保存', '确定要保存该单据吗')
  await expect(page.getByText('保存成功')).toBeVisible()
  const [save] = await practice.requests({ verb: 'PUT', path: '/stockInBill/', m: 'modify' })
  expect(save?.body).toMatchObject({ detailMdf: [{ memo: '破损' }] })
})

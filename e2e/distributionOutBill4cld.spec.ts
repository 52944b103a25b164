import type { Page } from '@playwright/test'
import {
  amountOf,
  answer,
  button,
  closeAlert,
  lineOf,
  loseAnswer,
  pick,
  rowOf,
  scan,
  type,
  weigh,
} from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const cabbage = '6901002000000'
const eggs = '6902103000000'
const potatoes = '6901101000000'

async function openList(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.goto('/#/distributionOutBill4cld')
  await expect(page.locator('article')).toHaveCount(3)
}

async function choose(page: Page, label: string, entry: string): Promise<void> {
  await page.getByText(label, { exact: true }).last().click()
  await pick(page, entry)
}

const row = (page: Page, text: string) => page.locator('.picker-row', { hasText: text })

async function pickAmount(page: Page, goods: string, digit: string): Promise<void> {
  await row(page, goods).first().click()
  await button(page, digit).click()
}

test('makes a bill for two pairs of warehouses', async ({ page, practice }) => {
  await openList(page, practice)
  await button(page, '添加单据').click()
  await button(page, '生成单据').click()
  await expect(page.getByText('请先选择门店!')).toBeVisible()
  await choose(page, '门店', '梧桐路店')

  await button(page, '生成单据').click()
  await button(page, '添加收货仓库').click()
  await expect(page.getByText('请先选择发货仓库!')).toBeVisible()
  await choose(page, '添加发货仓库', '蔬菜库')
  await choose(page, '添加收货仓库', '厨房库')
  // Potatoes by the kilogram and by the bag are two lines.
  await pickAmount(page, '土豆', '5')
  await row(page, '土豆').nth(1).click()
  await button(page, '2').click()
  await button(page, '确定').click()
  await expect(page.getByText('明细：2')).toBeVisible()

  await button(page, '添加品项').click()
  await choose(page, '蔬菜库', '冻品库')
  await choose(page, '添加收货仓库', '冷冻库')
  await scan(page, eggs)
  // The server doesn't know how many to deliver, so the user types the amount.
  await expect(page.locator('.picker-row')).toHaveCount(1)
  await expect(page.getByText('扫码添加品项成功！')).toBeHidden()
  await pickAmount(page, '鲜鸡蛋', '9')
  await button(page, '确定').click()
  await expect(page.getByText('出库仓库：冻品库 入库仓库：冷冻库')).toBeVisible()
  await expect(page.locator('.popup-page')).toHaveCount(0)

  await button(page, '返回').click()
  await answer(page, '当前单据未生成')
  await expect(page).toHaveURL(/distributionOutBill4cldDetails\?orderId=/)
  const posts = await practice.requests({ verb: 'POST', path: '/distributionOutBills' })
  expect(posts.findLast(({ path }) => path.endsWith('/distributionOutBills'))?.body).toMatchObject({
    detailAdd: [
      { busUnitOutAmount: 5, unitDTO: { name: '千克' }, outHouseDTO: { name: '蔬菜库' } },
      { busUnitOutAmount: 2, unitDTO: { name: '袋' }, shopHouseDTO: { name: '厨房库' } },
      { busUnitOutAmount: 9, outHouseDTO: { name: '冻品库' }, shopHouseDTO: { name: '冷冻库' } },
    ],
    details: [],
    houseDTO: { name: '蔬菜库' },
  })
})

test('weighs, sorts, shows the stock, audits with all questions, and takes the audit back', async ({
  page,
  practice,
}) => {
  await practice.settings({ systemParams: { disOut_setDate4Check: 1 } })
  await page.clock.install()
  await openList(page, practice)
  await page.locator('article').first().click()
  await weigh(page, '土豆', 12.5)
  await expect(amountOf(page, '土豆')).toHaveValue('12.5')

  await button(page, '计算库存').click()
  await expect(lineOf(page, '土豆')).toContainText('当前结存数量：100 千克')
  await expect(page.getByText('当前结存数量：')).toHaveCount(1)
  const [save] = await practice.requests({ m: 'modify' })
  expect(save?.body).toMatchObject({ detailMdf: [{ busUnitOutAmount: 12.5 }], detailAdd: null, details: [] })

  const sort = async (now: string, next: string) => {
    await button(page, '分拣').click()
    await expect(page.locator('.van-action-sheet__item--disabled')).toHaveText(now)
    await page.locator('.van-action-sheet').getByText(next).click()
  }
  await loseAnswer(page, 'PUT', /updateSortingState/)
  await sort('待分拣', '已分拣')
  await closeAlert(page, '请求失败！')
  await sort('已分拣', '分拣中')
  await expect(page.getByText('分拣成功')).toBeVisible()
  // While the goods are being sorted, amounts can't be edited, but the line's other fields can.
  await expect(amountOf(page, '土豆')).toHaveCount(0)
  await lineOf(page, '土豆').getByLabel('查看').click()
  await type(rowOf(page, '非税配送单价').locator('input'), '8')
  await expect(rowOf(page, '非税配送金额')).toContainText('100')
  // A line at cost price keeps its tax rate, which looks the same as before.
  await rowOf(page, '成本价配送').getByRole('switch').click()
  await expect(rowOf(page, '税率').locator('.van-icon-arrow')).toBeVisible()
  await rowOf(page, '税率').click()
  await rowOf(page, '成本价配送').getByRole('switch').click()
  await button(page, '返回').last().click()

  const taxQuestion = '税额不一致，是否继续？'
  await practice.refuse({ m: 'editAndCheck' }, { errorCode: 'isToContinue4Tax', message: taxQuestion })
  await button(page, '审核').click()
  await answer(page, '分拣状态自动更新为：“已分拣”')
  await page.getByText('审核但不重置业务日期').click()
  await page.getByText('未扫码品项数量不变').click()
  await answer(page, taxQuestion)
  await expect(button(page, '反审')).toBeVisible()
  await expect(page.getByText('已分拣', { exact: true })).toBeVisible()
  const [, audit] = await practice.requests({ m: 'editAndCheck' })
  expect(audit).toMatchObject({
    query: { resetDate: '0' },
    body: { toContinue4Tax: '1', unScanItemFlag: '1', detailMdf: null },
  })

  await button(page, '反审').click()
  await answer(page, '确定要反审该单据吗?')
  await expect(button(page, '保存')).toBeVisible()
})

test('scans deliveries into the line of their batch', async ({ page, practice }) => {
  await openList(page, practice)
  await page.locator('article').nth(1).click()
  await button(page, '搜索品项').click()
  const prompt = page.getByText('当前出库仓库：蔬菜库，入库仓库：厨房库')
  await button(page, '扫码').first().click()
  await expect(prompt).toBeVisible()
  await scan(page, cabbage)
  await page.getByText('累加数量').click()
  await expect(prompt).toBeVisible()
  // The eggs belong to another pair of warehouses.
  await scan(page, eggs)
  await expect(page.getByText('当前仓库无此品项！')).toBeVisible()
  await expect(prompt).toBeHidden()
  await button(page, '保存').last().click()
  await expect(page.getByText('搜索品项')).toBeHidden()

  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  const [save] = await practice.requests({ m: 'modify' })
  expect(save?.body).toMatchObject({ detailMdf: [{ batchCode: 'P2', busUnitOutAmount: 7, scanFlag: 1 }] })
})

test('goes on after a code that failed, and ignores the response to a code if its picker was closed', async ({
  page,
  practice,
}) => {
  await openList(page, practice)
  await page.locator('article').first().click()
  await button(page, '添加品项').click()
  await button(page, '编辑品项').first().click()
  await expect(row(page, '土豆').first()).toBeVisible()
  await practice.refuse({ path: '/scancode' }, { message: '无法识别' })
  await scan(page, potatoes)
  await closeAlert(page, '无法识别')
  await scan(page, potatoes)
  await page.getByText('覆盖数量').click()
  await expect(row(page, '土豆')).toContainText('3')

  await practice.delay({ path: '/scancode' }, 1000)
  const answered = page.waitForResponse(/scancode/)
  await scan(page, potatoes)
  await page.goBack()
  await answer(page, /若已修改/)
  await expect(page.getByText('选择品项')).toBeHidden()
  await answered
  await page.waitForTimeout(300)
  await expect(page.getByText('累加数量')).toBeHidden()
})

test('filters, sorts and audits in the list', async ({ page, practice }) => {
  await openList(page, practice)
  await button(page, '搜索').click()
  await page.getByText('仓库', { exact: true }).click()
  await expect(page.getByText('请先选择门店!')).toBeVisible()
  await choose(page, '配送中心', '城东配送中心')
  await choose(page, '中心仓库', '冻品库')
  await button(page, '确定').click()
  await expect(page.locator('article')).toHaveCount(3)

  await button(page, '批量操作').click()
  await button(page, '批量分拣').click()
  await expect(page.getByText('请选择要分拣的单据')).toBeVisible()
  await page.locator('article').first().click()
  await button(page, '批量分拣').click()
  await page.locator('.van-action-sheet').getByText('已分拣').click()
  await expect(page.locator('article', { hasText: '已分拣' })).toHaveCount(1)

  await page.locator('article').first().click()
  const readings = () => practice.requests({ verb: 'POST', path: '/distributionOutBills/users/' })
  const before = await readings()
  for (const choice of ['取消', '未扫码品项数量为0']) {
    await button(page, '批量审核').click()
    await answer(page, '是否审核所选单据？')
    await page.locator('.van-action-sheet').getByText(choice, { exact: true }).click()
  }
  await expect(page.locator('article', { hasText: '已审核' })).toHaveCount(2)
  // The list is read before and after the audit. Cancelling a choice isn't a refusal, so it doesn't reload the list.
  expect(await readings()).toHaveLength(before.length + 2)
  const [audit] = await practice.requests({ m: 'batchCheck' })
  expect(audit?.query).toMatchObject({ unScanItemFlag: '2' })
  expect(audit?.query.resetDate).toBeUndefined()
})

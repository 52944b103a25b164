import type { Page } from '@playwright/test'
import { act, answer, amountOf, button, lineOf, pick, rowOf, scan, swipeAway, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

const pickerRow = (page: Page, goods: string) => page.locator('.picker-row', { hasText: goods })

/** Builds the code on a package: barcode, amount, batch and date. */
const label = (goods: string, amount: number, batch: string) => `690${goods}000000${amount}${batch}20260107`

async function choose(page: Page, row: string, entry: string): Promise<void> {
  await rowOf(page, row).click()
  await pick(page, entry)
}

async function succeed(page: Page, name: string, question: string, success: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

test('moves goods between two warehouses, by hand, by scanner and for dishes', async ({ page, practice }) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '内部调拨单').click()
  await button(page, '添加单据').click()
  await rowOf(page, '入库仓库').click()
  await expect(page.getByText('请先选择出库仓库！')).toBeVisible()

  // The user must manage one of the two warehouses, and may choose the direction if he manages both.
  await choose(page, '出库仓库', '冷冻库')
  await choose(page, '入库仓库', '干货库')
  await expect(page.getByText('调出仓库和调入仓库必须管辖其中之一！')).toBeVisible()
  await expect(rowOf(page, '入库仓库')).not.toContainText('干货库')
  await choose(page, '入库仓库', '厨房库')
  await expect(rowOf(page, '调拨类型')).toContainText('调入')
  await choose(page, '调拨类型', '调出')

  await button(page, '添加品项').click()
  await pickerRow(page, '西红柿').click()
  for (const key of ['2', '0']) await button(page, key).click()
  await practice.refuse({ path: '/getscancodedata' }, { errorCode: '402' })
  await scan(page, label('1001', 5, '0107'))
  await answer(page, '登录超时，请重新登录！')
  await expect(page.locator('.picker-row')).toHaveCount(1)
  await button(page, '确定').click()
  await succeed(page, '生成单据', '确定生成单据吗?', '生成单据成功')
  await expect(page).toHaveURL(/insideMoveBillDetails/)

  // The server has added the prices. 20 kilograms are two boxes, and three boxes cost half as much again.
  await expect(rowOf(page, '调拨类型')).toContainText('调出')
  await expect(lineOf(page, '西红柿')).toContainText('非税金额：￥112')
  await lineOf(page, '西红柿').getByText('千克').last().click()
  await page.getByText('箱', { exact: true }).click()
  await expect(amountOf(page, '西红柿')).toHaveValue('2')
  await type(amountOf(page, '西红柿'), '3')
  await expect(lineOf(page, '西红柿')).toContainText('非税金额：￥168')

  // Ten dishes take five kilograms more. The line keeps its unit and the server's prices.
  await button(page, '选择菜品').click()
  await pick(page, '梧桐路堂食')
  await pickerRow(page, '红烧肉').click()
  for (const key of ['1', '0']) await button(page, key).click()
  await button(page, '确定').click()
  await expect(amountOf(page, '西红柿')).toHaveValue('3.5')
  await expect(amountOf(page, '猪五花肉')).toHaveValue('2')

  await button(page, '搜索品项').click()
  await button(page, '扫码').click()
  await expect(page.getByText('当前入库仓库：厨房库')).toBeVisible()
  await scan(page, label('4101', 1, '0107'))
  await expect(page.getByText('当前仓库无此品项！')).toBeVisible()
  await scan(page, label('1001', 2, '0107'))
  await page.getByText('累加数量').click()
  await scan(page, label('1001', 4, '0100'))
  await answer(page, '该批次已过保质期,是否报损?')
  await expect(page.getByText('报损成功！')).toBeVisible()
  await button(page, '取消扫码').click()
  await expect(page.locator('.popup-page .line-cell', { hasText: '上海青' }).locator('input')).toHaveValue(
    '7',
  )
  await button(page, '保存').last().click()

  await succeed(page, '保存', '确定要保存该单据吗?', '保存成功')
  await expect(amountOf(page, '上海青')).toHaveValue('7')
  await expect(page.getByText('明细：3')).toBeVisible()
  await button(page, '查看菜品').click()
  await expect(lineOf(page, '红烧肉')).toContainText('10 份')
})

test('only users of the right warehouse can audit', async ({ page, practice }) => {
  await practice.settings({
    rights: { 'insideMoveBill.sysEnableApproval': true },
    systemParams: { sysInsideMoveBillCheckWay: 2 },
  })
  await signIn(page, practice)
  await button(page, '内部调拨单').click()
  const houses = {
    outHouseDTO: { id: 's01h3', name: '干货库' },
    inHouseDTO: { id: 's01h1', name: '厨房库' },
  }
  await practice.change({
    resource: 'insideMoveBill',
    bill: { ...houses, progress: '0', businessTypeDTO: { id: 'b3', name: '大宗采购' } },
  })
  await page.locator('article').first().click()

  await type(amountOf(page, '土豆'), '8')
  await succeed(page, '下发称重', '确定要下发称重吗?', '下发称重成功')
  await succeed(page, '取消称重', '确定要取消称重吗?', '取消称重成功')
  await succeed(page, '提交审批', '确定要提交单据?', '提交审批成功')
  await expect(lineOf(page, '土豆').locator('input')).toHaveCount(0)
  await succeed(page, '审批通过', '确定要审批通过单据?', '审批通过成功')

  // The user only manages the sending warehouse, and only the receiving side may audit.
  await expect(button(page, '审核')).toBeHidden()
  await practice.change({
    resource: 'insideMoveBill',
    bill: { outHouseDTO: { id: 's01h2', name: '冷冻库' } },
  })
  await page.reload()
  await succeed(page, '审核', '确定要审核该单据吗?', '审核成功')
  await succeed(page, '复审', '确定要复审该单据吗?', '复审成功')
  await expect(button(page, '反审')).toBeHidden()
})

test('stores a line that was swiped away in the search as removed, without its amount', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await button(page, '内部调拨单').click()
  await page.locator('article').first().click()
  await button(page, '搜索品项').click()
  await swipeAway(page, '土豆')
  await button(page, '保存').last().click()
  await expect(page.getByText('明细：1')).toBeVisible()
  await succeed(page, '保存', '确定要保存该单据吗?', '保存成功')
  const [saved] = await practice.requests({ verb: 'PUT', m: 'modify' })
  expect(saved?.body).toMatchObject({ detailDel: [{ busUnitInAmount: 0 }], detailMdf: null })
})

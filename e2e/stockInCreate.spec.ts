import type { Page } from '@playwright/test'
import { answer, button, pick, scan } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const row = (page: Page, goods: string) => page.locator('.picker-row', { hasText: goods })
const keys = async (page: Page, ...names: string[]) => {
  for (const name of names) await button(page, name).click()
}

async function begin(page: Page, practice: Practice, switches: Record<string, boolean> = {}): Promise<void> {
  await practice.settings({ rights: { 'shopStockInBill.billMemoRequired': false, ...switches } })
  await signIn(page, practice)
  await button(page, '采购入库单').click()
  await button(page, '添加单据').click()
  await expect(page.getByText('新增采购入库单')).toBeVisible()
}

async function chooseSupplier(page: Page, name: string): Promise<void> {
  await page.getByText('供货商', { exact: true }).click()
  await pick(page, name)
}

async function pickFor(page: Page, house: string): Promise<void> {
  await button(page, '添加仓库').click()
  await pick(page, house)
  await expect(row(page, '上海青')).toBeVisible()
}

const creates = { verb: 'POST', path: '/stockinbills' } as const

test('receives picked and scanned goods on a new bill', async ({ page, practice }) => {
  await begin(page, practice)
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page.getByText('请先选择供货商!')).toBeVisible()
  await chooseSupplier(page, '青禾蔬菜合作社')
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')

  // Creating a bill without lines opens the picker first.
  await pickFor(page, '厨房库')
  await row(page, '上海青').click()
  await keys(page, '3', '0', '下一个', '4')
  await row(page, '上海青').getByRole('button').click()
  await page.locator('.van-action-sheet').getByText('筐').click()
  await expect(row(page, '上海青')).toContainText('2筐')

  await button(page, '肉禽蛋').click()
  await expect(row(page, '上海青')).toBeHidden()
  const queries = await practice.requests({ path: '/stockindetails' })
  expect(queries[0]?.body).not.toHaveProperty('goodsTypeId')
  expect(queries.at(-1)?.body).toMatchObject({
    goodsBigTypeId: 't2',
    houseId: 's01h1',
    supplierId: 'p1',
    size: 10,
  })

  await scan(page, '6901101000000')
  await expect(row(page, '土豆')).toContainText('1千克')
  await scan(page, '6909999000000')
  await expect(page.getByText('当前仓库无此品项!')).toBeVisible()
  // The label of a delivery: goods, amount, batch and production date.
  await scan(page, `6901103000000${'12'}0107${'20260105'}`)
  await expect(row(page, '洋葱')).toContainText('12千克')
  await button(page, '确定').click()
  await expect(page.locator('.line-cell')).toHaveCount(4)
  await button(page, '保存').click()
  await expect(page.getByText('明细：4')).toBeVisible()

  await practice.refuse(creates, { message: '网络繁忙' })
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await answer(page, '网络繁忙')
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/stockInBillDetails\?orderId=/)
  await expect(page.getByText('明细：4')).toBeVisible()
  const sent = (await practice.requests(creates)).filter(({ path }) => path.endsWith('/stockinbills'))
  expect(sent).toHaveLength(2)
  expect(sent[1]?.body).toMatchObject({
    shopDTO: { id: 's01' },
    supplierDTO: { id: 'p1' },
    details: [{ name: '厨房库', details: [{}, {}, {}, {}] }],
    detailAdd: [
      { busUnitInAmount: 2, unitDTO: { name: '筐' }, inMoneyWithTax: 104.7, inMoney: 96.06, taxPrice: 52.35 },
      { busUnitInAmount: 4, inMoneyWithTax: 6.96, additional: { notFreightMoneyWithTax: 6.96 } },
      { busUnitInAmount: 1, goodsDTO: { name: '土豆' } },
      { busUnitInAmount: 12, batchCode: 'PC0107', autoType: 3, inHouseDTO: { name: '厨房库' } },
    ],
  })
})

test('asks for production dates, and before the screen is left', async ({ page, practice }) => {
  await begin(page, practice, { 'shopStockInBill.sysStockProductionDate': true })
  await chooseSupplier(page, '永顺鲜肉批发')
  await button(page, '添加品项').click()
  await pickFor(page, '冷冻库')
  await page.getByRole('searchbox').last().fill('冻鸡腿')
  await page.keyboard.press('Enter')
  await row(page, '冻鸡腿').click()
  await keys(page, '6', '确定', '保存', '生成单据')
  await answer(page, '确定生成单据吗?')
  await answer(page, '冻鸡腿生产日期不能为空！')
  expect((await practice.requests(creates)).filter(({ path }) => path.endsWith('/stockinbills'))).toEqual([])

  // The lines can be kept when the supplier changes.
  await chooseSupplier(page, '海利水产行')
  await answer(page, '修改供货商是否清空明细？', '不清空')
  await expect(page.getByText('明细：1')).toBeVisible()

  await button(page, '返回').click()
  await answer(page, '若已修改,请先保存单据', '取消')
  await expect(page.getByText('海利水产行')).toBeVisible()
  await button(page, '返回').click()
  await answer(page, '若已修改,请先保存单据')
  await expect(page).toHaveURL(/#\/stockInBill$/)
})

import type { Page } from '@playwright/test'
import { act, amountOf, answer, button, lineOf, pick, rowOf, scan, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

const barCode = (code: string) => `690${code}000000`
const qrCode = (code: string, amount: number, batch: string) => `${barCode(code)}${amount}${batch}20260105`

const row = (page: Page, goods: string) => page.locator('.picker-row', { hasText: goods })

/** Waits until the popup has slid away, since its texts could be mistaken for those below. */
const popupsClosed = (page: Page) => expect(page.locator('.popup-page')).toHaveCount(0)

async function fillHeader(page: Page, house: string): Promise<void> {
  await rowOf(page, '发货仓库').click()
  await pick(page, house)
  await rowOf(page, '客户').click()
  await pick(page, '老街火锅店')
}

test('sells goods by hand, and audits the sale despite the warning', async ({ page, practice }) => {
  test.slow()
  await practice.settings({ systemParams: { sysPointSize: 3 } })
  await signIn(page, practice)
  await button(page, '外销出库单').click()
  await button(page, '添加单据').click()
  await expect(rowOf(page, '机构')).toContainText('梧桐路店')
  await button(page, '添加品项').click()
  await expect(page.getByText('请先选择仓库!')).toBeVisible()
  await fillHeader(page, '干货库')

  await button(page, '添加品项').click()
  await row(page, '上海青').click()
  for (const digit of '1.235') await button(page, digit).click()
  await page.getByPlaceholder('请输入搜索关键词').last().fill('大米')
  await page.keyboard.press('Enter')
  await expect(page.locator('.picker-row')).toHaveCount(1)
  await row(page, '大米').click()
  for (const digit of '750') await button(page, digit).click()
  await button(page, '确定').click()
  await popupsClosed(page)
  // The amount keeps its three decimals, and the money its two.
  await expect(amountOf(page, '上海青')).toHaveValue('4.31')

  // 750 kilograms are 30 bags, for the same money.
  await lineOf(page, '大米').getByText('千克').last().click()
  await page.getByText('袋', { exact: true }).click()
  await expect(lineOf(page, '大米').locator('input').nth(1)).toHaveValue('30')
  await expect(amountOf(page, '大米')).toHaveValue('4252.5')

  // A gift costs nothing, whatever its rate and unit, and afterwards as much as before.
  const gift = page.locator('.van-switch')
  await lineOf(page, '大米').getByRole('button', { name: '编辑' }).click()
  await gift.click()
  await rowOf(page, '税率').click()
  await page.getByText('13%', { exact: true }).click()
  await expect(rowOf(page, '非税单价')).toContainText('125.442')
  await button(page, '保存').click()
  await popupsClosed(page)
  await expect(lineOf(page, '大米')).toContainText('含税金额：￥0')
  await lineOf(page, '大米').getByRole('button', { name: '编辑' }).click()
  await gift.click()
  await expect(rowOf(page, '非税金额')).toContainText('3763.27')
  await button(page, '保存').click()
  await popupsClosed(page)

  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/salesOutDetails/)
  const figures = [
    { busUnitOutAmount: 1.235, price: 3.2, taxPrice: 3.49, sendMoney: 3.95, sendMoneyWithTax: 4.31 },
    {
      ...{ busUnitOutAmount: 30, price: 125.44, taxPrice: 141.75 },
      ...{ sendMoney: 3763.27, sendMoneyWithTax: 4252.5, sendTaxMoney: 489.23, sendTaxes: 0.13 },
    },
  ]
  const [made] = (await practice.requests({ verb: 'POST', path: '/salesout' })).slice(-1)
  expect(made?.body).toMatchObject({ details: [], detailAdd: figures, customerDTO: { name: '老街火锅店' } })
  await expect(lineOf(page, '上海青').locator('input').nth(1)).toHaveValue('1.235')
  await expect(amountOf(page, '上海青')).toHaveValue('4.31')

  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '东北大米库存不足，继续审核吗？', '取消')
  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '东北大米库存不足，继续审核吗？')
  await expect(page.getByText('审核成功')).toBeVisible()
  await expect(button(page, '反审')).toBeVisible()
  const audits = await practice.requests({ path: '/salesout/', m: 'editAndCheck' })
  expect(audits.map(({ body }) => (body as { otherCheck: number }).otherCheck)).toEqual([1, 1, 0])
})

test('keeps unsaved lines of another warehouse for the next save', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '外销出库单').click()
  await page.locator('article').first().click()
  await expect(page.getByText('明细：6')).toBeVisible()
  await rowOf(page, '发货仓库').click()
  await pick(page, '厨房库')
  await answer(page, '更换仓库会清空品项,是否继续?')
  await expect(page.getByText('明细：0')).toBeVisible()
  await button(page, '添加品项').click()
  await row(page, '土豆').click()
  await button(page, '7').click()
  await button(page, '确定').click()
  await popupsClosed(page)
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()

  const [saved] = await practice.requests({ path: '/salesout/', m: 'modify' })
  const body = saved?.body as Record<'detailDel' | 'detailAdd', { id?: string }[]>
  expect([body.detailDel.length, body.detailAdd]).toMatchObject([6, [{ busUnitOutAmount: 7 }]])
  expect(body.detailAdd[0]?.id).toBeUndefined()
  await expect(page.getByText('明细：1')).toBeVisible()

  // Warehouse and customer belong to the organisation: counting starts once they are chosen anew.
  await rowOf(page, '机构').click()
  await pick(page, '河滨广场店')
  await answer(page, '更换机构会清空品项,是否继续?')
  await button(page, '红外扫码').click()
  await expect(page.getByText('请先选择仓库!')).toBeVisible()
})

test('finds goods by barcode in the picker, and picks the goods of a QR code', async ({ page, practice }) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '外销出库单').click()
  await page.locator('article').first().click()
  await button(page, '添加品项').click()
  await expect(page.locator('.picker-row').first()).toBeVisible()

  await scan(page, barCode('1101'))
  await expect(page.locator('.picker-row')).toHaveCount(1)
  await expect(row(page, '土豆')).toContainText('40')
  // Changing the unit converts the ordered amount, and keeps the money.
  await row(page, '土豆').click()
  await page.locator('.item-number-keyboard-pro').getByText('千克').click()
  await page.getByText('袋', { exact: true }).click()
  await expect(row(page, '土豆')).toContainText('2')
  await scan(page, barCode('1003'))
  await expect(row(page, '小葱')).toBeVisible()
  await scan(page, '6900000000000')
  await expect(page.getByText('当前仓库无此品项!')).toBeVisible()

  await scan(page, qrCode('2101', 7, '0104'))
  await page.getByText('累加数量').click()
  await expect(row(page, '三黄鸡')).toContainText('10')
  await scan(page, qrCode('2101', 7, '0107'))
  await expect(page.getByText('不能重复添加品项！')).toBeVisible()
  await scan(page, qrCode('1001', 4, '0101'))
  await answer(page, '该批次不是最早入库的批次,是否继续?')
  await expect(page.getByText('扫码添加品项成功！')).toBeVisible()
  await scan(page, qrCode('1002', 2, '0100'))
  await answer(page, '该批次已过保质期,是否报损?')
  await expect(page.getByText('报损成功！')).toBeVisible()
  await button(page, '确定').click()
  await popupsClosed(page)
  await act(page, '保存', '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()

  // Lines that were only viewed aren't sent.
  const [saved] = await practice.requests({ path: '/salesout/', m: 'modify' })
  expect(saved?.body).toMatchObject({
    detailMdf: [
      { busUnitOutAmount: 2, unitDTO: { name: '袋' }, outOrderAmount: 2, sendMoneyWithTax: 104.64 },
      { busUnitOutAmount: 10, batchCode: 'PC0104', sendMoneyWithTax: 215.8 },
    ],
    detailAdd: [{ busUnitOutAmount: 4, autoType: 3, sendMoneyWithTax: 13.96 }],
    detailDel: null,
  })
})

test("adds scanned amounts to the lines, and counts goods that the bill doesn't have yet", async ({
  page,
  practice,
}) => {
  test.slow()
  await signIn(page, practice)
  await button(page, '外销出库单').click()
  await page.locator('article').first().click()
  await button(page, '搜索品项').click()
  const found = page.locator('.popup-page .line-cell')
  await button(page, '扫码').click()
  await expect(page.getByText('当前出库仓库：冷冻库')).toBeVisible()
  // The code stands for 50 boxes, which are one pack.
  await scan(page, barCode('5001'))
  await expect(found).toHaveCount(1)
  await expect(found.locator('input').nth(1)).toHaveValue('1')
  await scan(page, barCode('2001'))
  await expect(page.getByText('该品项数量不能修改!')).toBeVisible()
  await scan(page, qrCode('2101', 2, '0103'))
  await page.getByText('覆盖数量').click()
  await button(page, '取消扫码').click()
  await button(page, '保存').last().click()
  await popupsClosed(page)

  await button(page, '红外扫码').click()
  await scan(page, barCode('1104'))
  await scan(page, barCode('1104'))
  await expect(found.locator('input')).toHaveValue('2')
  // The first scan adds the goods, the next one counts them.
  await scan(page, barCode('1001'))
  await expect(found.locator('input')).toHaveValue('0')
  await scan(page, barCode('1001'))
  await expect(found.locator('input')).toHaveValue('1')
  // A count can't be 0. With their old amount, the potatoes also get their old money.
  await scan(page, barCode('1101'))
  await type(found.locator('input'), '0')
  await expect(page.getByText('数量不能为0!')).toBeVisible()
  await type(found.locator('input'), '40')
  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(page.getByText('明细：7')).toBeVisible()

  const [saved] = await practice.requests({ path: '/salesout/', m: 'modify' })
  expect(saved?.body).toMatchObject({
    detailAdd: [{ busUnitOutAmount: 1, sendMoneyWithTax: 3.49, additional: { redScan: 1 } }],
    detailMdf: [
      { goodsDTO: { name: '土豆' }, busUnitOutAmount: 40, sendMoneyWithTax: 104.64 },
      { goodsDTO: { name: '一次性餐盒' }, busUnitOutAmount: 1, sendMoneyWithTax: 25.42 },
      { goodsDTO: { name: '三黄鸡' }, busUnitOutAmount: 2, batchCode: 'PC0103' },
      { goodsDTO: { name: '西红柿' }, busUnitOutAmount: 2, sendMoneyWithTax: 0, giftFlag: true },
    ],
  })
})

test('creates a sale from counted goods', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '外销出库单').click()
  await button(page, '添加单据').click()
  await fillHeader(page, '厨房库')
  await button(page, '红外扫码').click()
  for (let count = 0; count < 3; count++) await scan(page, barCode('4001'))
  await expect(page.locator('.popup-page .line-cell input')).toHaveValue('2')
  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page).toHaveURL(/salesOutDetails/)
  await expect(page.getByText('明细：1')).toBeVisible()
  await expect(amountOf(page, '酱油')).toHaveValue('22.38')
})

test('filters sales, and audits several despite a warning', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '外销出库单').click()
  await expect(page.locator('article')).toHaveCount(3)
  await button(page, '搜索').click()
  await rowOf(page, '发货仓库').click()
  await expect(page.getByText('请先选择机构!')).toBeVisible()
  await rowOf(page, '客户').click()
  await pick(page, '市一中学生食堂')
  await button(page, '确定').click()
  await expect(page.locator('article')).toHaveCount(1)

  await practice.refuse({ m: 'batchCheck' }, { errorCode: 'otherCheck', message: '库存不足' })
  await button(page, '批量操作').click()
  await button(page, '全选').click()
  await button(page, '批量审核').click()
  await answer(page, '确定要审核所选单据?')
  await answer(page, '库存不足，继续审核吗？')
  await expect(page.getByText('审核成功')).toBeVisible()
  const audits = await practice.requests({ m: 'batchCheck' })
  expect(audits.map(({ body }) => body)).toMatchObject([{ otherCheck: 1 }, { otherCheck: 0 }])
})

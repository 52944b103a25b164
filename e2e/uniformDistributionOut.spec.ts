import {
  act,
  amountOf,
  answer,
  button,
  confirmPicked,
  lineOf,
  openPair,
  pick,
  pickAmount,
  rowOf,
  scan,
} from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

const bills = { path: '/distributionOutBills/' }

test('ships goods from two warehouses, and audits them despite the warning', async ({ page, practice }) => {
  test.slow()
  await practice.settings({
    systemParams: { sysPointSize: 3 },
    rights: { 'distributionOutBill.sysMultiOutHouseForTPC': true },
  })
  await signIn(page, practice, { account: 'center' })
  await button(page, '统配出库单').click()
  await button(page, '添加单据').click()
  await expect(rowOf(page, '配送中心')).toContainText('城东配送中心')
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page.getByText('请先选择门店!')).toBeVisible()
  await rowOf(page, '门店').click()
  await pick(page, '梧桐路店')

  await openPair(page, '蔬菜库', '厨房库')
  await pickAmount(page, '上海青', '1.235')
  await confirmPicked(page)
  await expect(lineOf(page, '上海青')).toContainText('含税金额：￥4.76')

  await openPair(page, '冻品库', '冷冻库')
  await page.getByPlaceholder('请输入搜索关键词').last().fill('大米')
  await page.keyboard.press('Enter')
  await expect(page.locator('.picker-row')).toHaveCount(1)
  await pickAmount(page, '东北大米', '750')
  await confirmPicked(page)
  await expect(page.getByText('出库仓库：冻品库 入库仓库：冷冻库')).toBeVisible()

  // 750 kilograms are 30 bags, for the same money.
  await lineOf(page, '东北大米').getByText('千克').last().click()
  await page.getByText('袋', { exact: true }).click()
  await expect(amountOf(page, '东北大米')).toHaveValue('30')

  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/uniformDistributionOutDetails/)
  const [made] = (await practice.requests({ verb: 'POST', path: '/distributionOutBills' })).slice(-1)
  const rice = {
    sendTaxes: 0.065,
    price: 142.96,
    taxPrice: 152.25,
    sendMoney: 4288.73,
    sendMoneyWithTax: 4567.5,
  }
  const lines = [
    { busUnitOutAmount: 1.235, price: 3.52, taxPrice: 3.84, sendMoney: 4.36, sendMoneyWithTax: 4.76 },
    { busUnitOutAmount: 30, unitDTO: { name: '袋' }, ...rice, costPrice: 130, outMoney: 3900 },
  ]
  expect(made?.body).toMatchObject({ details: [], detailAdd: lines, houseDTO: { name: '蔬菜库' } })

  // Once the bill is at the scale station, weighed amounts can't be changed.
  await act(page, '下发称重', '确定要下发称重吗?')
  await expect(page.getByText('下发称重成功')).toBeVisible()
  await expect(amountOf(page, '上海青')).toHaveCount(0)
  const weighed = { isWeightSign: true, netWeight: 1.235 }
  await practice.change({ resource: 'distributionOutBills', bill: { weightState: 3 }, line: weighed })
  await page.reload()
  await expect(lineOf(page, '上海青')).toContainText('1.235千克')
  await expect(lineOf(page, '上海青')).toContainText('含税金额：￥4.76')
  await expect(amountOf(page, '上海青')).toHaveCount(0)

  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '东北大米库存不足，继续审核吗？', '取消')
  await expect(button(page, '反审')).toBeHidden()
  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '东北大米库存不足，继续审核吗？')
  await expect(page.getByText('审核成功')).toBeVisible()
  await expect(button(page, '反审')).toBeVisible()
  const audits = await practice.requests({ ...bills, m: 'editAndCheck' })
  expect(audits.map(({ body }) => (body as { otherCheck: number }).otherCheck)).toEqual([1, 1, 0])
})

const barCode = (code: string) => `690${code}000000`
const qrCode = (code: string, amount: number, batch: string) => `${barCode(code)}${amount}${batch}20260105`

test("adds scanned amounts to the lines, and counts goods that the bill doesn't have yet", async ({
  page,
  practice,
}) => {
  test.slow()
  await signIn(page, practice, { account: 'center' })
  await button(page, '统配出库单').click()
  await page.getByText('梧桐路店').first().click()
  await expect(page.getByText('明细：7')).toBeVisible()

  await button(page, '搜索品项').click()
  const search = page.locator('.popup-page')
  const found = search.locator('.line-cell')
  await button(page, '扫码').last().click()
  await expect(page.getByText('当前出库仓库：冻品库')).toBeVisible()
  // The code stands for 50 boxes, which are one pack.
  await scan(page, barCode('5001'))
  await expect(found).toHaveCount(1)
  await expect(found.locator('input').first()).toHaveValue('1')
  await scan(page, barCode('2001'))
  await expect(page.getByText('该品项数量不能修改!')).toBeVisible()
  await scan(page, barCode('4001'))
  await expect(page.getByText('无此品项!', { exact: true })).toBeVisible()
  await button(page, '取消扫码').click()
  await page.getByPlaceholder('请输入搜索关键词').last().press('Enter')

  const chickens = search.locator('.van-collapse-item', { hasText: '三黄鸡' })
  await chickens.getByRole('button', { name: '扫码', exact: true }).click()
  await scan(page, qrCode('2101', 7, '0107'))
  await expect(page.getByText('不能重复添加品项！')).toBeVisible()
  await scan(page, qrCode('2101', 7, '0104'))
  await page.getByText('累加数量').click()
  await button(page, '取消扫码').click()
  await expect(
    chickens.locator('.line-cell', { hasText: '三黄鸡' }).last().locator('input').first(),
  ).toHaveValue('10')
  await button(page, '保存').last().click()

  await button(page, '红外扫码').click()
  await scan(page, barCode('1101'))
  const potatoes = page.locator('.popup-page .line-cell', { hasText: '土豆' })
  await expect(potatoes.first().locator('input')).toHaveValue('1')
  await potatoes.last().click()
  await scan(page, barCode('1101'))
  await expect(potatoes.last().locator('input')).toHaveValue('0.05')
  await scan(page, barCode('1001'))
  await pick(page, '干货库')
  await expect(page.locator('.popup-page .line-cell', { hasText: '上海青' }).locator('input')).toHaveValue(
    '1',
  )
  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(page.getByText('明细：8')).toBeVisible()

  const [saved] = await practice.requests({ ...bills, m: 'modify' })
  const body = saved?.body as Record<'detailAdd' | 'detailMdf', object[]>
  expect(body.detailAdd).toMatchObject([
    {
      busUnitOutAmount: 1,
      sendMoneyWithTax: 3.49,
      outHouseDTO: { name: '蔬菜库' },
      shopHouseDTO: { name: '干货库' },
    },
  ])
  expect(body.detailMdf).toMatchObject([
    { goodsDTO: { name: '土豆' }, busUnitOutAmount: 1, sendMoneyWithTax: 2.62, outMoney: 2.16 },
    { goodsDTO: { name: '土豆' }, busUnitOutAmount: 0.05, sendMoney: 2.4 },
    { goodsDTO: { name: '一次性餐盒' }, busUnitOutAmount: 1, sendMoney: 22.5 },
    { goodsDTO: { name: '三黄鸡' }, busUnitOutAmount: 10, outMoney: 158.4, costPrice: 15.84 },
  ])
})

test('picks by code, and creates a bill from counted goods', async ({ page, practice }) => {
  test.slow()
  await signIn(page, practice, { account: 'center' })
  await page.goto('/#/createUniformDistributionOut')
  await button(page, '红外扫码').click()
  await expect(page.getByText('请先选择门店!')).toBeVisible()
  await rowOf(page, '门店').click()
  await pick(page, '梧桐路店')

  await openPair(page, '蔬菜库', '厨房库')
  await scan(page, barCode('5001'))
  await expect(page.locator('.picker-row')).toHaveCount(1)
  await expect(page.locator('.picker-row')).toContainText('50')
  await scan(page, barCode('9999'))
  await expect(page.getByText('当前仓库无此品项!')).toBeVisible()
  await scan(page, qrCode('1001', 4, '0101'))
  await answer(page, '该批次不是最早入库的批次,是否继续?')
  await expect(page.getByText('扫码添加品项成功！')).toBeVisible()
  await scan(page, qrCode('1002', 2, '0100'))
  await answer(page, '该批次已过保质期,是否报损?')
  await expect(page.getByText('报损成功！')).toBeVisible()
  await confirmPicked(page)
  await expect(page.getByText('明细：2')).toBeVisible()
  await expect(lineOf(page, '一次性餐盒')).toContainText('含税金额：￥28.5')

  await button(page, '红外扫码').click()
  await scan(page, barCode('3001'))
  await expect(page.locator('.popup-page .line-cell')).toHaveCount(1)
  await button(page, '保存').last().click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page).toHaveURL(/uniformDistributionOutDetails/)
  await expect(page.getByText('明细：3')).toBeVisible()
  await expect(page.getByText('出库仓库：蔬菜库 入库仓库：冷冻库')).toBeVisible()
})

test('filters bills, and audits several despite a warning', async ({ page, practice }) => {
  await practice.settings({ rights: { 'shopOrderBill.sysOrderBillSupplement': true } })
  await signIn(page, practice, { account: 'center' })
  await button(page, '统配出库单').click()
  await expect(page.locator('article')).toHaveCount(4)
  await button(page, '搜索').click()
  await rowOf(page, '仓库').click()
  await expect(page.getByText('请先选择门店!')).toBeVisible()
  await rowOf(page, '门店').click()
  await pick(page, '河滨广场店')
  await rowOf(page, '补单状态').click()
  await pick(page, '非补单')
  await button(page, '确定').click()
  await expect(page.locator('article')).toHaveCount(2)

  const message = '库存不足'
  await practice.refuse({ m: 'batchCheck' }, { errorCode: 'otherCheck', message })
  await button(page, '批量操作').click()
  await button(page, '全选').click()
  await button(page, '批量审核').click()
  await answer(page, '确定要审核所选单据?')
  await answer(page, '库存不足，继续审核吗？')
  await expect(page.getByText('审核成功')).toBeVisible()
  await expect(page.locator('article')).toHaveCount(0)
  const audits = await practice.requests({ m: 'batchCheck' })
  expect(audits.map(({ body }) => body)).toMatchObject([{ otherCheck: 1 }, { otherCheck: 0 }])
})

import type { Page } from '@playwright/test'
import { act, answer, button, lineOf, rowOf, scan, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

type Fields = Record<string, unknown>

const resource = 'shopdirectinbills'

/** Returns a field of a line: 0 is the money with tax, 1 the amount, 2 the amount in the second unit. */
const fieldOf = (page: Page, goods: string, place = 0) =>
  lineOf(page, goods).first().locator('input').nth(place)

async function succeed(page: Page, name: string, question: string, success = `${name}成功`): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(success)).toBeVisible()
}

const saved = async (practice: Practice, m = 'modify') =>
  (await practice.requests({ verb: 'PUT', path: `/${resource}/`, m })).at(-1)?.body as Fields

async function openDelivery(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice)
  await button(page, '直送入库单').click()
  await page.locator('article', { hasText: '永顺鲜肉批发' }).click()
  await expect(page.getByText('明细：6')).toBeVisible()
}

test("receives a supplier's delivery to the store", async ({ page, practice }) => {
  test.slow()
  await practice.settings({
    rights: { 'shopDirectInBill.checkPrice': true, 'shopDirectInBill.sysEnableApproval': true },
    systemParams: { sysSupplierEvaluate: 1, sysDZCManyLower: 1 },
  })
  await openDelivery(page, practice)

  // By hand: an amount, a total, a tax rate. Weighed amounts can't be changed.
  await type(fieldOf(page, '猪五花肉', 1), '17.25')
  await expect(fieldOf(page, '猪五花肉')).toHaveValue('488.87')
  await type(fieldOf(page, '冻鸡腿'), '300')
  await lineOf(page, '冻鸡腿').getByLabel('编辑').click()
  await expect(rowOf(page, '含税单价').locator('input')).toHaveValue('15')
  await rowOf(page, '税率').click()
  await page.getByText('13%', { exact: true }).click()
  await expect(rowOf(page, '非税金额')).toContainText('265.49')
  await button(page, '保存').last().click()
  await expect(lineOf(page, '猪里脊').locator('input')).toHaveCount(1)

  // By scanner: the code replaces the amount of the first line, and the second amount follows.
  await button(page, '搜索品项').click()
  await scan(page, '6902002000000')
  await expect(page.getByText('该品项数量不能修改!')).toBeVisible()
  await scan(page, '6902101000000')
  await expect(lineOf(page, '三黄鸡').last().locator('input').nth(1)).toHaveValue('1')
  await expect(lineOf(page, '三黄鸡').last().locator('input').nth(2)).toHaveValue('1')
  await button(page, '保存').last().click()
  // The total of a gift can't be edited.
  await expect(lineOf(page, '鲜鸡蛋')).toContainText('赠送')
  await type(fieldOf(page, '鲜鸡蛋'), '3')

  const shown = () =>
    page
      .locator('.line-cell input')
      .evaluateAll((inputs) => inputs.map((input) => (input as HTMLInputElement).value))
  const before = await shown()
  await succeed(page, '保存', '确定要保存该单据吗?')
  expect(await shown()).toEqual(before)
  const save = await saved(practice)
  expect(save).not.toHaveProperty('detailAdd')
  expect(save.detailMdf).toMatchObject([
    { busUnitInAmount: 17.25, inMoney: 448.5, inMoneyWithTax: 488.87, taxInMoney: 40.37 },
    { busUnitInAmount: 1, inMoneyWithTax: 21.58, additional: { assistUnitAmount: 1 } },
    { busUnitInAmount: 3, inMoney: 0, inMoneyWithTax: 0, taxInMoney: 0, giftFlag: true },
    { inMoneyWithTax: 300, inMoney: 265.49, tax: 0.13, taxPrice: 15 },
  ])

  await succeed(page, '同意EDI价格', '确定同意EDI价格吗？')
  await succeed(page, '下发称重', '确定要下发称重吗?')
  await expect(fieldOf(page, '冻鸡腿')).toBeHidden()
  await practice.change({ resource, bill: { weightState: 2 } })
  await page.reload()
  await succeed(page, '结束称重', '结束称重后将不再接收此单据的称重数据')

  // After a refused approval, the lines can be edited, but not the header.
  await practice.change({
    resource,
    bill: { progress: '0', businessTypeDTO: { id: 'b3', name: '大宗采购' } },
  })
  await page.reload()
  await expect(button(page, '更多')).toBeVisible()
  await succeed(page, '提交审批', '确定要提交单据?')
  await act(page, '审批拒绝', '确定要审批拒绝单据?')
  await button(page, '确定').click()
  await expect(page.getByText('审批拒绝成功')).toBeVisible()
  await expect(page.getByPlaceholder('请输入手工单号')).toBeHidden()
  await type(fieldOf(page, '冻鸡腿', 1), '19')
  await succeed(page, '提交审批', '确定要提交单据?')
  await succeed(page, '审批通过', '确定要审批通过单据?')

  await act(page, '审核', '存在价格为0的品项，是否继续审核?')
  await expect(page.getByText('审核成功')).toBeVisible()
  await type(page.locator('.record input').nth(1), '95')
  await button(page, '保存').click()
  await expect(page.getByText('评价成功')).toBeVisible()

  await button(page, '快速领用').click()
  await page.getByRole('checkbox').first().click()
  await expect(rowOf(page, '领用部门')).toContainText('热菜部')
  await button(page, '确认').click()
  await answer(page, '领用成功')
  const [issue] = await practice.requests({ m: 'quickAccess' })
  expect(issue?.body).toMatchObject({ detailIds: [expect.any(String)], departmentId: 'd1' })
})

test('filters deliveries by their differences, and audits all at once', async ({ page, practice }) => {
  await practice.settings({ rights: { 'shopDirectInBill.checkPrice': true } })
  await signIn(page, practice)
  await button(page, '直送入库单').click()
  await page.getByText('差异状态').click()
  await page.getByText('有差异', { exact: true }).last().click()
  await expect(page.locator('article')).toHaveCount(1)
  await page.getByText('有差异', { exact: true }).first().click()
  await page.getByText('全部', { exact: true }).last().click()
  // Audited bills are among them, but aren't audited again.
  await expect(page.locator('article', { hasText: '已审核' }).first()).toBeVisible()
  await button(page, '批量操作').click()
  await button(page, '全选').click()
  await button(page, '批量审核').click()
  await answer(page, /存在价格为0的单据，是否继续审核\?ZSRK\d+/)
  await expect(page.getByText('审核成功')).toBeVisible()
})

import type { Page } from '@playwright/test'
import { act, answer, button, lineOf, pick, rowOf, scan, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

type Fields = Record<string, unknown>

/** Returns the total with tax and the amount of each line, from the first and the last row of its cell. */
const shownLines = (page: Page) =>
  page.locator('.line-cell').evaluateAll((cells) =>
    cells.map((cell) => {
      const texts = [...cell.querySelectorAll('.row')].map(
        (row) => row.querySelector('input')?.value ?? row.querySelector('.fixed, .text')?.textContent,
      )
      return [texts[0], texts.at(-1)].map(Number)
    }),
  )

/** Presses a button of the bill, confirms, and waits for the success message. */
async function succeed(page: Page, name: string, question: string): Promise<void> {
  await act(page, name, question)
  await expect(page.getByText(`${name}成功`)).toBeVisible()
}

/** Changes the bill as a colleague would, and reloads it. */
async function change(page: Page, practice: Practice, bill: Fields, line: Fields = {}): Promise<void> {
  await practice.change({ resource: 'stockinbills', bill, line })
  await page.reload()
  await expect(page.getByText('明细：3')).toBeVisible()
}

test('takes a delivery from the van to the kitchen', async ({ page, practice }) => {
  test.slow()
  const rights = {
    'shopStockInBill.sysEnableApproval': true,
    'shopStockInBill.billMemoRequired': false,
    'shopStockInBill.sysStockProductionDate': false,
  }
  await practice.settings({ rights, systemParams: { sysSupplierEvaluate: 1, sysDZCManyLower: 1 } })
  await signIn(page, practice)
  await button(page, '采购入库单').click()
  await button(page, '添加单据').click()
  await page.getByText('供货商', { exact: true }).click()
  await pick(page, '青禾蔬菜合作社')

  // By hand: one item at another price, one in another unit.
  await button(page, '添加品项').click()
  await button(page, '添加仓库').click()
  await pick(page, '厨房库')
  await page.locator('.picker-row', { hasText: '上海青' }).click()
  for (const key of ['1', '2', '.', '3', '5', '下一个', '7', '确定', '保存']) await button(page, key).click()
  await lineOf(page, '上海青').getByLabel('编辑').click()
  await type(rowOf(page, '含税单价').locator('input'), '3.33')
  await button(page, '保存').click()
  await lineOf(page, '大白菜').getByRole('button', { name: /千克/ }).click()
  await page.getByText('袋', { exact: true }).click()

  // By scanner, which creates the bill.
  await button(page, '红外扫码').click()
  await scan(page, '6901104000000')
  await pick(page, '厨房库')
  await scan(page, '6901104000000')
  await expect(lineOf(page, '西红柿').locator('input')).toHaveValue('2')
  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page).toHaveURL(/stockInBillDetails/)
  const received = [
    [41.13, 12.35],
    [12.18, 0.28],
    [12.2, 2],
  ]
  await expect.poll(() => shownLines(page)).toEqual(received)
  await expect(page.getByText('非税金额：')).toContainText('非税金额：60.16')

  // Next come the supplier's prices, the scale station and the approval.
  await change(page, practice, {
    ...{ ediSendState: 3, ediPriceFlag: '0', progress: '0' },
    businessTypeDTO: { id: 'b3', name: '大宗采购' },
  })
  await succeed(page, '同意EDI价格', '确定同意EDI价格吗？')
  await succeed(page, '下发称重', '确定要下发称重吗?')
  await change(page, practice, { weightState: 2 }, { isWeightSign: true })
  await succeed(page, '结束称重', '结束称重后将不再接收此单据的称重数据')
  await succeed(page, '提交审批', '确定要提交单据?')
  await act(page, '审批拒绝', '确定要审批拒绝单据?')
  await page.getByPlaceholder('请输入拒绝理由').fill('数量有误')
  await button(page, '确定').click()
  await expect(page.getByText('审批拒绝成功')).toBeVisible()
  await succeed(page, '提交审批', '确定要提交单据?')
  await succeed(page, '审批通过', '确定要审批通过单据?')
  await succeed(page, '审核', '确定要审核该单据吗?')

  // Evaluates the supplier, and issues the goods to a department.
  await type(page.locator('.record input').nth(1), '95')
  await button(page, '保存').click()
  await expect(page.getByText('评价成功')).toBeVisible()
  await page.getByText('快速领用', { exact: true }).click()
  await button(page, '全选').click()
  await button(page, '确认').click()
  await answer(page, '领用成功')
  await succeed(page, '反审', '确定要反审该单据吗?')
  expect(await shownLines(page)).toEqual(received)

  // Each line was sent once, with the figures on the screen.
  const sent = await practice.requests({ path: '/stockinbills' })
  const lines = sent.flatMap(({ body }) => {
    const { detailAdd, detailMdf } = (body ?? {}) as Record<string, Fields[] | null | undefined>
    return [...(detailAdd ?? []), ...(detailMdf ?? [])]
  })
  expect(lines.map(({ inMoneyWithTax, busUnitInAmount }) => [inMoneyWithTax, busUnitInAmount])).toEqual(
    received,
  )
  expect(sent.flatMap(({ verb, query }) => (verb === 'PUT' ? query.m : []))).toEqual([
    ...['ediAgree', 'weighBill', 'endWeighBill'],
    ...['modify', 'submitStoreBill', 'refuseBill', 'modify', 'submitStoreBill', 'agreedBill'],
    ...['editAndCheck', 'saveEvaluate', 'quickAccess', 'unCheck'],
  ])
})

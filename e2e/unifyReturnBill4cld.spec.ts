import type { Page } from '@playwright/test'
import { answer, button, lineOf, pick, rowOf, swipeAway } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const cards = (page: Page) => page.locator('article')
const panels = (page: Page) => page.locator('.line-groups .van-collapse-item')

async function openList(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.goto('/#/unifyReturnBill4cld')
  await expect(cards(page)).toHaveCount(3)
}

/** Opens the newest return: goods of three pairs of warehouses, and an added line without an amount. */
async function openBill(page: Page, practice: Practice): Promise<void> {
  await openList(page, practice)
  await cards(page).first().click()
  await expect(page.getByText('明细：4')).toBeVisible()
}

test('filters by store and warehouse, and keeps the ticks after a refused audit', async ({
  page,
  practice,
}) => {
  await openList(page, practice)
  await button(page, '搜索').click()
  await page.getByText('退货仓库', { exact: true }).click()
  await expect(page.getByText('请先选择门店')).toBeVisible()
  for (const [label, entry] of [
    ['退货门店', '梧桐路店'],
    ['退货仓库', '冷冻库'],
  ] as const) {
    await page.getByText(label, { exact: true }).click()
    await pick(page, entry)
  }
  await button(page, '确定').click()
  await expect(cards(page)).toHaveCount(2)

  await button(page, '批量操作').click()
  await button(page, '全选').click()
  await practice.refuse({ m: 'batchCheck' })
  await button(page, '批量审核').click()
  await answer(page, '确定要审核已选择单据吗?')
  await answer(page, '操作失败')
  await button(page, '批量审核').click()
  await answer(page, '确定要审核已选择单据吗?')
  await expect(cards(page).filter({ hasText: '已审核' })).toHaveCount(2)
})

test('deletes an added line, edits memos and audits at the old date', async ({ page, practice }) => {
  await practice.settings({ systemParams: { unifyReturn_resetBusDate: 1 } })
  await openBill(page, practice)
  await expect(panels(page)).toHaveCount(3)
  // The panels of one receiving warehouse fold together.
  await panels(page).nth(1).getByRole('button', { name: '入库仓库' }).click()
  await expect(lineOf(page, '土豆')).toBeHidden()
  await panels(page).first().getByRole('button', { name: '入库仓库' }).click()

  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗？')
  await expect(page.getByText(/\[.*\]:请输入大于0的数/)).toBeVisible()
  await swipeAway(page, '土豆')
  await answer(page, '非追加品项不能删除')
  await swipeAway(page, '生抽')
  await expect(page.getByText('明细：3')).toBeVisible()

  await lineOf(page, '土豆').getByRole('button', { name: '编辑' }).click()
  await expect(rowOf(page, '税率')).toContainText('9%')
  await page.getByPlaceholder('请输入备注').fill('破损')
  await button(page, '返回').last().click()

  await button(page, '审核').click()
  await page.getByText('审核但不重置业务日期').click()
  await answer(page, '确定要审核该单据吗？')
  await expect(page.getByText('审核成功')).toBeVisible()
  const [save] = await practice.requests({ m: 'modify' })
  expect(save?.body).toMatchObject({
    detailAdd: null,
    detailMdf: [{ memo: '破损' }],
    detailDel: [{ busUnitInAmount: 0 }],
  })
  const [audit] = await practice.requests({ m: 'examineBill' })
  expect(audit).toMatchObject({ query: { resetFlag: '0' }, body: { resetFlag: false, detailDel: null } })
  const before = (save?.body as { businessDate: number }).businessDate
  expect(audit?.body).toMatchObject({ businessDate: before })

  // Viewing a line of an audited bill doesn't count as a change.
  await lineOf(page, '土豆').getByRole('button', { name: '查看' }).click()
  await button(page, '返回').last().click()
  await expect(page.getByText('门店入库数量')).toBeHidden()
  await button(page, '返回').click()
  await expect(cards(page)).toHaveCount(3)
})

test('audits with a new business date, after the question about the tax', async ({ page, practice }) => {
  await practice.settings({ rights: { 'unifyReturnBill4cld.changeBusDate': false } })
  await openList(page, practice)
  await practice.change({ resource: 'unifyReturn', bill: { weightState: null } })
  await cards(page).first().click()
  await expect(page.locator('.header-card .state')).toHaveText('待提交')
  const dateOf = () => rowOf(page, '业务日期').innerText()
  const before = await dateOf()
  await rowOf(page, '业务日期').click()
  await expect(page.getByText('当前没有修改业务日期权限!')).toBeVisible()
  await practice.refuse({ m: 'examineBill' }, { errorCode: 'isToContinue4Tax', message: '税额不一致' })
  await button(page, '审核').click()
  await answer(page, '确定要审核该单据吗？')
  await answer(page, '税额不一致')
  await expect(button(page, '反审')).toBeVisible()
  expect(await dateOf()).not.toBe(before)
  const [, audit] = await practice.requests({ m: 'examineBill' })
  expect(audit?.body).toMatchObject({ resetFlag: true, toContinue4Tax: '1' })

  await button(page, '复审').click()
  await answer(page, '确定要复审该单据吗?')
  await expect(button(page, '取消复审')).toBeVisible()
  await expect(page.getByText('已复审')).toBeVisible()
})

/*
 * Tests requisitions on a `cld` server: creating and auditing one, and protecting lines that may
 * not be deleted. Both tests start from `openList`, which signs in and waits for the three bills,
 * so settings have to be made before it is called. The recorded requests then show what the
 * answers to the questions and the attempts to delete really sent.
 */
import type { Page } from '@playwright/test'
import { amountOf, answer, button, lineOf, pick, rowOf, swipeAway, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const cards = (page: Page) => page.locator('article')

async function openList(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  // Goes to the list by its address. The count afterwards makes sure that the bills have loaded
  // before a test clicks one.
  await page.goto('/#/stockApplyBill4cld')
  await expect(cards(page)).toHaveCount(3)
}

test('creates a requisition, and audits it past both questions', async ({ page, practice }) => {
  await practice.settings({
    systemParams: { centerApply_asksAtAudit: 1, centerApply_arrivalIntervalTime: 24 },
  })
  await openList(page, practice)
  await button(page, '添加单据').click()
  // Creating a bill without lines opens the picker first.
  await button(page, '生成单据').click()
  await page.getByText('添加入库仓库').click()
  await pick(page, '冻品库')
  await page.locator('.picker-row', { hasText: '土豆' }).click()
  // The amount ends in a bare decimal point. `2.` has to be sent as the number 2.
  for (const key of ['2', '.']) await button(page, key).click()
  await button(page, '确定').click()
  await expect(page.getByText('明细：1')).toBeVisible()
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/stockApplyBill4cldDetails\?orderId=/)
  const posts = await practice.requests({ verb: 'POST', path: '/applyBill' })
  // The path filter also lets longer paths through, so the creating request is the last one that
  // ends in `/applyBill`.
  const made = posts.findLast(({ path }) => path.endsWith('/applyBill'))?.body as {
    businessDate: number
    arriveDate: number
  }
  expect(made).toMatchObject({ detailAdd: [{ busUnitInAmount: 2 }], houseDTO: { name: '冻品库' } })
  // The interval of 24 is in hours: 24 × 3,600 × 1,000 = 86,400,000 milliseconds between the two
  // dates.
  expect(made.arriveDate - made.businessDate).toBe(86_400_000)

  await type(amountOf(page, '土豆'), '3')
  await button(page, '审核').click()
  await answer(page, '确定要审核该单据吗？')
  await answer(page, '库存充足，是否继续申请？')
  await answer(page, '税率不一致，是否继续？')
  await expect(page.getByText('审核成功')).toBeVisible()
  await expect(lineOf(page, '土豆')).toContainText('3')
  const audits = await practice.requests({ m: 'examineBill' })
  // One request at first and one more after each of the two questions. The last must carry both
  // consents, or the first question would come up again.
  expect(audits).toHaveLength(3)
  expect(audits[2]?.body).toMatchObject({ hasNoticed: true, toContinue4Tax: '1' })

  await button(page, '反审').click()
  await answer(page, '确定要反审该单据吗？')
  await expect(button(page, '保存')).toBeVisible()
})

test("keeps the lines that can't be deleted, whichever way the user tries it", async ({ page, practice }) => {
  const refused = () => answer(page, '非追加品项不能删除')
  await openList(page, practice)
  await cards(page).nth(1).click()
  await expect(page.getByText('明细：2')).toBeVisible()
  await swipeAway(page, '土豆')
  await refused()

  await button(page, '搜索品项').click()
  await button(page, '全选').click()
  await button(page, '删除').last().click()
  await refused()
  await button(page, '返回').last().click()

  await button(page, '添加品项').click()
  // Warehouses of a bill that was created from another one can't be removed either.
  await expect(button(page, '删除仓库品项')).toBeHidden()
  await button(page, '编辑品项').click()
  await page.locator('.picker-row', { hasText: '土豆' }).click()
  // Clearing the amount in the picker is the third way to delete a line. Moving on to the next
  // line is what triggers the refusal, and the amount must then be back.
  for (let digits = 2; digits; digits--) await button(page, '删除').last().click()
  await button(page, '下一个').click()
  await expect(page.locator('.van-toast').getByText('非追加品项不能删除')).toBeVisible()
  await expect(page.locator('.picker-row', { hasText: '土豆' })).toContainText('1')
  await button(page, '返回').last().click()

  await rowOf(page, '配送中心').click()
  await expect(page.locator('.paged-rows').getByText('城东配送中心')).toBeVisible()
  await button(page, '返回').last().click()
  await swipeAway(page, '洋葱')
  await expect(page.getByText('明细：1')).toBeVisible()
  // Leaving with unsaved changes asks first, and agreeing saves them.
  await button(page, '返回').click()
  await answer(page, '当前单据已修改')
  await expect(cards(page)).toHaveCount(3)
  const [save] = await practice.requests({ m: 'modify' })
  // Only the onions are sent as deleted. The refused attempts on the potatoes must leave no trace,
  // so the other two lists are null.
  expect(save?.body).toMatchObject({ detailAdd: null, detailMdf: null, detailDel: [{ busUnitInAmount: 12 }] })
})

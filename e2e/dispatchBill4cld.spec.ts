import { amountOf, answer, button, lineOf, type } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

test("lists the goods to be supplied, and names functions that the server doesn't have yet", async ({
  page,
  practice,
}) => {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.goto('/#/dispatchBill4cld')
  await expect(page.locator('article')).toHaveCount(4)
  await button(page, '搜索').click()
  await page.getByText('开始时间', { exact: true }).click()
  await page.locator('.van-picker').getByText('确认').click()
  await button(page, '确定').click()
  await expect(page.getByText('请选择结束日期!')).toBeVisible()
  await button(page, '重置').click()
  await button(page, '确定').click()

  await button(page, '批量操作').click()
  await button(page, '锁定').click()
  await expect(page.getByText('请选择要锁定的单据')).toBeVisible()
  await page.locator('article').first().click()
  await button(page, '放弃分派').click()
  await answer(page, '确定要放弃分派所选单据？')
  await expect(page.getByText('暂不支持放弃分派')).toBeVisible()

  await button(page, '批量操作').click()
  await button(page, '已放弃').click()
  await button(page, '还原').click()
  await expect(page.getByText('请选择要还原的单据')).toBeVisible()
  await button(page, '返回').click()

  await page.locator('article').first().click()
  await expect(page.getByText('明细：2')).toBeVisible()
  await page.getByPlaceholder('请输入搜索关键词').fill('鸡蛋')
  await expect(lineOf(page, '冻鸡腿')).toHaveCount(0)
  await expect(page.getByText('仓库：冻品库')).toBeVisible()
  await lineOf(page, '鲜鸡蛋').getByRole('button', { name: '发货机构：' }).click()
  await expect(page.getByText('青禾蔬菜合作社')).toBeVisible()
  await button(page, '返回').last().click()
  await type(amountOf(page, '鲜鸡蛋'), '7')
  await button(page, '立即分派').click()
  await expect(page.getByText('暂不支持立即分派')).toBeVisible()
  await button(page, '返回').click()
  await answer(page, '当前单据已修改')
  await expect(page.getByText('暂不支持保存')).toBeVisible()
  await expect(amountOf(page, '鲜鸡蛋')).toHaveValue('7')
  expect(await practice.requests({ verb: 'PUT', path: '/stockInBill' })).toEqual([])
})

import type { Page } from '@playwright/test'
import { act, answer, button, lineOf, pick } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

async function press(page: Page, ...keys: string[]): Promise<void> {
  for (const key of keys) await button(page, key).last().click()
}

test('forecasts dishes, and creates an order for their materials', async ({ page, practice }) => {
  await signIn(page, practice)
  const today = await page.evaluate(() => new Date().setHours(0, 0, 0, 0))
  await button(page, '菜品预估单').click()
  await button(page, '添加单据').click()

  // The date picker starts with today.
  await button(page, '添加品项').click()
  await button(page, '确认').last().click()
  await page.locator('.picker-row', { hasText: '红烧肉' }).click()
  await press(page, '2', '0', '下一个', '3', '确定')
  await expect(lineOf(page, '红烧肉')).toContainText('20 份')
  await act(page, '生成单据', '确定生成单据吗?')
  await expect(page).toHaveURL(/foodReckonBillDetails/)
  const posted = await practice.requests({ verb: 'POST', path: '/foodReckonBill' })
  expect(posted.find(({ path }) => path.endsWith('/foodReckonBill'))?.body).toMatchObject({
    details: [],
    detailAdd: [{ foodUnitId: 'fu1', foodCount: 20, reckonDate: today }, {}],
  })

  // Changes one dish and removes another; a failed audit in between duplicates nothing.
  await lineOf(page, '红烧肉').getByLabel('编辑').click()
  await page.getByText('预估销量').click()
  await press(page, '删除', '删除')
  await button(page, '保存').last().click()
  await expect(page.getByText('数量必须大于0！')).toBeVisible()
  await press(page, '2', '5')
  await button(page, '保存').last().click()
  await expect(lineOf(page, '红烧肉')).toContainText('25 份')
  await button(page, '添加品项').click()
  await button(page, '确认').last().click()
  await page.locator('.picker-row', { hasText: '扬州炒饭' }).click()
  await press(page, '8', '上一个', '上一个', '删除', '确定')
  await expect(page.getByText('明细：2')).toBeVisible()
  await practice.refuse({ m: 'editAndCheck' }, { errorCode: '1', message: '预估数据已更新' })
  await act(page, '审核', '确定要审核该单据吗?')
  await answer(page, '预估数据已更新')
  await expect(lineOf(page, '红烧肉')).toContainText('25 份')
  await expect(lineOf(page, '扬州炒饭')).toContainText('8 份')
  await practice.break({ m: 'editAndCheck' }, 'error')
  await act(page, '审核', '确定要审核该单据吗?')
  await button(page, '确认').last().click()
  await act(page, '审核', '确定要审核该单据吗?')
  await expect(page.getByText('审核成功')).toBeVisible()
  await expect(page.getByText('明细：2')).toBeVisible()
  await expect(lineOf(page, '扬州炒饭')).toContainText('8 份')
  await expect(lineOf(page, '红烧肉')).toContainText('25 份')

  await button(page, '原料用量预估').click()
  const flour = page.locator('.ticked-cell').first()
  await flour.getByRole('button').first().click()
  await page.getByText('自定义预估用量').last().click()
  await press(page, '删除', '删除', '返回')
  await expect(page.getByText('数量必须大于0！')).toBeVisible()
  await press(page, '4', '0')
  await button(page, '保存').last().click()
  await expect(flour).toContainText('40')
  await button(page, '批量操作').click()
  await page.getByLabel('全选').click()
  await button(page, '批量设置').click()
  await pick(page, '冷冻库')
  await expect(flour).toContainText('冷冻库')
  await button(page, '保存').last().click()
  await expect(page.getByText('修改成功')).toBeVisible()
  const [{ body: saved } = { body: {} }] = await practice.requests({ m: 'modifyBillAndDetail' })
  const days = (saved as { goodsDetailMdf: object[] }).goodsDetailMdf
  expect(days).toHaveLength(3)
  expect(days[0]).toMatchObject({ customizeCount: 40, house: { name: '冷冻库' } })
  expect(days[0]).not.toHaveProperty('goodsDTO')

  await act(page, '生成门店订货单', '确定要生成门店订货单吗?')
  await expect(page.getByText('生成门店订货单成功')).toBeVisible()
  await expect(button(page, '生成门店订货单')).toBeHidden()
})

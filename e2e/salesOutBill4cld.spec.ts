import type { Page } from '@playwright/test'
import { amountOf, answer, button, lineOf, pick, rowOf, scan, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const cabbage = '6901002000000'

async function openList(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.goto('/#/salesOutBill4cld')
  await expect(page.locator('article')).toHaveCount(3)
}

async function choose(page: Page, label: string, entry: string): Promise<void> {
  await page.getByText(label, { exact: true }).last().click()
  await pick(page, entry)
}

async function pickGoods(page: Page, goods: string, digit: string): Promise<void> {
  await page.locator('.picker-row', { hasText: goods }).first().click()
  await button(page, digit).click()
  await button(page, '确定').click()
  await expect(page.getByText('选择品项')).toBeHidden()
}

test('makes a sale to a customer', async ({ page, practice }) => {
  await openList(page, practice)
  await button(page, '添加单据').click()
  await button(page, '生成单据').click()
  await expect(page.getByText('请先选择客户!')).toBeVisible()
  await choose(page, '客户(付款方集团)', '老街火锅店')
  await choose(page, '拣货人', '李强')
  await page.getByText('更多1', { exact: true }).click()
  await type(rowOf(page, '收货地址').locator('textarea'), '老街8号')

  await button(page, '生成单据').click()
  await choose(page, '添加发货仓库', '蔬菜库')
  await pickGoods(page, '土豆', '5')
  await type(amountOf(page, '土豆'), '0')
  await expect(page.getByText('数量不能为0!')).toBeVisible()
  await expect(amountOf(page, '土豆')).toHaveValue('1')

  await button(page, '返回').click()
  await answer(page, '当前单据未生成')
  await answer(page, '确定生成单据吗？')
  await expect(page).toHaveURL(/salesOutBill4cldDetails\?orderId=/)
  const posts = await practice.requests({ verb: 'POST', path: '/salesout' })
  expect(posts.findLast(({ path }) => path.endsWith('/salesout'))?.body).toMatchObject({
    detailAdd: [{ busUnitOutAmount: 1, outHouseDTO: { name: '蔬菜库' } }],
    houseDTO: { name: '蔬菜库' },
    inShopDTO: { name: '老街火锅店' },
    pickerName: '李强',
    linkDTO: { consigneeNlame: '', consigneeAddress: '老街8号' },
  })
})

test('adds a missing consignee, and audits new lines once', async ({ page, practice }) => {
  await openList(page, practice)
  await page.locator('article').first().click()
  await page.getByText('更多1', { exact: true }).click()
  await type(rowOf(page, '收货人').locator('input'), '王䶮')

  // Removed warehouses stay removed if the user goes back, also with the back key.
  await button(page, '添加品项').click()
  await button(page, '删除仓库品项').last().click()
  await answer(page, '确定要删除当前仓库品项吗?')
  await page.goBack()
  await expect(page.getByText('明细：1')).toBeVisible()
  await button(page, '添加品项').click()
  await button(page, '编辑品项').click()
  await pickGoods(page, '上海青', '4')
  await expect(page.getByText('明细：2')).toBeVisible()

  const question = '库存不足，是否继续？'
  await practice.refuse({ m: 'editAndCheck' }, { errorCode: 'isToContinue', message: question })
  await button(page, '审核').click()
  await answer(page, '确定要审核该单据吗？')
  await answer(page, question)
  await expect(button(page, '反审')).toBeVisible()
  await expect(page.getByText('明细：2')).toBeVisible()
  const [save] = await practice.requests({ m: 'modify' })
  expect(save?.body).toMatchObject({
    linkDTO: { consigneeNlame: '王䶮' },
    detailAdd: [{ busUnitOutAmount: 4 }],
    detailDel: [{ goodsDTO: { code: '3003' } }],
  })
  const [, audit] = await practice.requests({ m: 'editAndCheck' })
  expect(audit?.body).toMatchObject({ isToContinue: '1', detailAdd: null })

  await button(page, '复审').click()
  await answer(page, '确定要复审该单据吗？')
  await expect(button(page, '取消复审')).toBeVisible()
})

test('shows picked goods in the unit that was chosen for them', async ({ page, practice }) => {
  await practice.settings({ rights: { 'salesOutBill4cld.inputMultipleDetails': false } })
  await openList(page, practice)
  await page.locator('article').first().click()
  const row = page.locator('.picker-row', { hasText: '大白菜' })
  const openPicker = async () => {
    await button(page, '添加品项').click()
    await button(page, '编辑品项').first().click()
  }
  await openPicker()
  await row.click()
  await button(page, '5').click()
  await page.locator('.keypad-line .unit').click()
  await page.locator('.van-action-sheet').getByText('袋', { exact: true }).click()
  await page.getByPlaceholder('请输入搜索关键词').fill('白菜')
  await page.keyboard.press('Enter')
  await expect(row).toContainText('5袋')
  await button(page, '确定').click()
  await expect(page.locator('.popup-page')).toHaveCount(0)
  await openPicker()
  await expect(row).toContainText('5袋')
})

test('adds a line of its own for a scanned batch', async ({ page, practice }) => {
  await openList(page, practice)
  await page.locator('article').nth(1).click()
  await expect(button(page, '添加品项')).toBeHidden()
  await button(page, '搜索品项').click()
  await button(page, '扫码').first().click()
  await expect(page.getByText('当前出库仓库：蔬菜库')).toBeVisible()
  await scan(page, cabbage)
  await page.getByText('追加', { exact: true }).click()
  await expect(lineOf(page, '大白菜')).toHaveCount(3)
  await expect(page.getByText('请扫码')).toBeHidden()
  await type(lineOf(page, '大白菜').last().locator('input').first(), '2')
  await button(page, '保存').last().click()
  await expect(page.getByText('搜索品项')).toBeHidden()

  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗？')
  await expect(page.getByText('保存成功')).toBeVisible()
  const [save] = await practice.requests({ m: 'modify' })
  expect(save?.body).toMatchObject({
    detailAdd: [{ batchCode: 'P2', busUnitOutAmount: 2 }],
    detailMdf: null,
  })
})

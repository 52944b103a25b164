import type { Page } from '@playwright/test'
import { amountOf, answer, button, lineOf, pick, rowOf, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const cards = (page: Page) => page.locator('article')

async function openList(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.goto('/#/stockOrderBill4cld')
  await expect(cards(page)).toHaveCount(3)
}

const moneys = async (page: Page) => {
  const read = (label: string) => rowOf(page, label).locator('input').inputValue()
  return {
    price: Number(await read('非税单价')),
    inMoney: Number(await read('非税金额')),
    taxPrice: Number(await read('含税单价')),
    inMoneyWithTax: Number(await read('含税金额')),
  }
}

for (const [name, priceInTax, expected] of [
  ['on top', false, { price: 10, inMoney: 40, taxPrice: 11.3, inMoneyWithTax: 45.2 }],
  ['as a share', true, { price: 10, inMoney: 40, taxPrice: 11.5, inMoneyWithTax: 45.98 }],
] as const) {
  test(`takes an order from its creation to the supplier, with the tax ${name}`, async ({
    page,
    practice,
  }) => {
    await practice.settings({
      rights: {
        'stockOrderBill4cld.priceInTax': priceInTax,
        'stockOrderBill4cld.inputMultipleDetails': false,
      },
    })
    await openList(page, practice)
    await button(page, '添加单据').click()
    await button(page, '生成单据').click()
    await expect(page.getByText('请先选择供货商!')).toBeVisible()
    await rowOf(page, '供货商').click()
    await pick(page, '青禾蔬菜合作社')
    await button(page, '生成单据').click()
    await page.getByText('添加入库仓库').click()
    await pick(page, '蔬菜库')
    await page.locator('.picker-row', { hasText: '土豆' }).click()
    await button(page, '4').click()
    await button(page, '确定').click()
    await expect(page.getByText('选择品项')).toBeHidden()

    await lineOf(page, '土豆').getByRole('button', { name: '编辑' }).click()
    await rowOf(page, '税率').click()
    await page.getByText('13%', { exact: true }).click()
    await type(rowOf(page, '非税单价').locator('input'), '10')
    expect(await moneys(page)).toEqual(expected)
    await button(page, '返回').last().click()
    await expect(page.getByText('申购数量')).toBeHidden()

    await button(page, '生成单据').click()
    await answer(page, '确定生成单据吗?')
    await expect(page).toHaveURL(/stockOrderBill4cldDetails\?orderId=/)
    const posts = await practice.requests({ verb: 'POST', path: '/stockOrderBill' })
    const made = posts.findLast(({ path }) => path.endsWith('/stockOrderBill'))
    expect(made?.body).toMatchObject({ detailAdd: [{ ...expected, busUnitInAmount: 4, tax: 13 }] })
    await lineOf(page, '土豆').getByRole('button', { name: '编辑' }).click()
    expect(await moneys(page)).toEqual(expected)
    await button(page, '返回').last().click()
    await expect(page.getByText('申购数量')).toBeHidden()

    await type(amountOf(page, '土豆'), '2')
    await button(page, '审核').click()
    await answer(page, '确定要审核该单据吗？')
    await expect(page.getByText('审核成功')).toBeVisible()
    await button(page, '发送EDI').click()
    await answer(page, '确定要将该单据发送到EDI吗？')
    await expect(page.getByText('发单成功')).toBeVisible()
    await expect(page.getByText('已发单')).toBeVisible()
    await expect(button(page, '反审')).toBeHidden()
    await expect(button(page, '复审')).toBeVisible()

    await button(page, '返回').click()
    await answer(page, '若已修改,请先保存单据')
    await expect(cards(page)).toHaveCount(4)
    await expect(cards(page).first()).toContainText(`￥${priceInTax ? 23 : 22.6}`)
  })
}

test('keeps the units and lines of an order that was created from another bill', async ({
  page,
  practice,
}) => {
  await practice.settings({ rights: { 'stockOrderBill4cld.delDetail': false } })
  await openList(page, practice)
  await button(page, '搜索').click()
  await rowOf(page, '来源').click()
  await pick(page, '订单生成')
  await button(page, '确定').click()
  await expect(cards(page)).toHaveCount(1)
  const generated = cards(page).filter({ hasText: '到货日期： 含税金额' })
  await expect(generated).toBeVisible()
  await page.getByText('EDI状态').click()
  await page.getByText('尚未发单', { exact: true }).last().click()
  // The source only applies to the first request after the filter page, not to later ones.
  const sources = async () =>
    (await practice.requests({ path: '/stockOrderBill/users/' })).map(({ body }) =>
      Object.hasOwn(body as object, 'sourceId'),
    )
  await expect.poll(sources).toEqual([false, true, false])

  await generated.click()
  await expect(page.getByText('明细：1')).toBeVisible()
  await expect(button(page, '添加品项')).toBeHidden()
  await expect(lineOf(page, '土豆').locator('button.unit')).toBeHidden()
  await button(page, '搜索品项').click()
  await expect(page.locator('.van-popup button.unit')).toBeVisible()
  await expect(page.locator('.lo-bottom-btn-bar').last()).toHaveText('保存')
})

import { button, pick, rowOf } from './support/bill'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

for (const [what, list, resource, after] of [
  ['brings back what was confirmed', '门店订货单', 'shoporders', 'CONFIRMED'],
  ['begins anew', '盘点单', 'checkbills', ''],
  ['shows what was left', '调拨申请单', 'shopmoveapplybills', 'LEFT'],
] as const) {
  test(`a filter left by the back key ${what}: ${list}`, async ({ page, practice }) => {
    await signIn(page, practice)
    await button(page, list).click()
    const number = page.getByPlaceholder('请输入系统单号')
    const sent = async () =>
      (await practice.requests({ verb: 'POST', path: `/${resource}/users/` })).at(-1)?.body

    await button(page, '搜索').click()
    await number.fill('CONFIRMED')
    await button(page, '确定').click()
    await expect.poll(sent).toMatchObject({ sysBillCode: 'CONFIRMED' })
    await button(page, '搜索').click()
    await number.fill('LEFT')
    await page.goBack()
    await expect(number).toBeHidden()
    await page.getByText('审核状态').click()
    await page.locator('.van-action-sheet').getByText('未审核').click()
    await expect.poll(sent).toMatchObject({ sysBillCode: 'CONFIRMED', billState: '0' })
    await button(page, '搜索').click()
    await expect(number).toHaveValue(after)
  })
}

for (const [list, store, lookups] of [
  ['采购入库单', '入库机构', { 仓库: ['/houses', { start: '0', size: '50' }] }],
  [
    '直送订货单',
    '门店',
    {
      收货仓库: ['/houses', { paged: 'true' }],
      供货商: ['/suppliers', { paged: 'true' }],
      单据类型: ['/businessTypes', { paged: 'true' }],
    },
  ],
] as const) {
  test(`the filter requests pages with the field names of its server: ${list}`, async ({
    page,
    practice,
  }) => {
    await signIn(page, practice)
    await button(page, list).click()
    await button(page, '搜索').click()
    await rowOf(page, store).click()
    await pick(page, '梧桐路店')
    for (const [row, [path, query]] of Object.entries(lookups)) {
      await rowOf(page, row).click()
      await page.locator('.paged-rows .van-cell').first().click()
      expect((await practice.requests({ verb: 'GET', path })).at(-1)?.query).toMatchObject(query)
    }
  })
}

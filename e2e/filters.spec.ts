import { button } from './support/bill'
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

import { answer, button, closeAlert, loseAnswer, scan } from './support/bill'
import { expect, test } from './support/practice'
import { signIn, submitSignIn } from './support/signIn'

test('shows the modules that the user may open', async ({ page, practice }) => {
  await signIn(page, practice, { account: 'trainee' })
  await expect(button(page, '采购入库单')).toBeVisible()
  await expect(button(page, '报损单')).toBeHidden()

  await practice.settings({ rights: { 'breakBill.view': true } })
  await page.getByText('报表', { exact: true }).click()
  await expect(page.getByText('暂无可查看的报表')).toBeVisible()
  await page.getByText('主页', { exact: true }).click()
  await button(page, '报损单').click()
  await expect(page).toHaveURL(/#\/breakBill$/)
})

test('greys the modules that a cloud user may not open', async ({ page, practice }) => {
  await signIn(page, practice, { server: 'cld', account: 'trainee' })
  const refusal = page.getByText('没有该单据的管辖权限！')
  await button(page, '中心内调拨单').click()
  await expect(refusal).toBeVisible()
  await button(page, '确认').click()
  await page.getByRole('tab', { name: '新建' }).click()
  await expect(refusal).toBeVisible()
  await button(page, '确认').click()
  await button(page, '中心采购入库单').click()
  await expect(page).toHaveURL(/#\/stockInBill4cld$/)
})

test('a to-do opens the list of its bills, and the back key closes the to-do page first', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  const group = page.getByRole('button', { name: '库存管理' })
  const entry = page.getByRole('button', { name: /^采购入库单（\d+）$/ })
  await group.click()
  await expect(entry).toBeVisible()
  await page.goBack()
  await expect(entry).toBeHidden()
  await expect(page).toHaveURL(/#\/main\/home$/)

  await group.click()
  await entry.click()
  await expect(page).toHaveURL(/#\/stockInBill$/)
  await expect(page.getByRole('button', { name: '审核状态' })).toContainText('未审核')
  const [list] = await practice.requests({ verb: 'POST', path: '/stockinbills/users/' })
  expect(list?.body).toMatchObject({ billState: '0', reCheckState: null })
  expect(list?.body).not.toHaveProperty('supplierId')
})

test('shows all to-dos, and moves no tile when they load late', async ({ page, practice }) => {
  await signIn(page, practice)
  await expect(page.getByText('审批中待办')).toBeInViewport({ ratio: 1 })
  await practice.delay({ path: '/todotypes' }, 3000)
  const shortcuts = page.waitForResponse(/function\/shortcuts/)
  await page.reload()
  // The to-dos get as many rows as before, above the tile.
  await shortcuts
  await page.waitForTimeout(300)
  const tile = button(page, '报损单')
  await expect(tile).toBeVisible()
  const before = await tile.boundingBox()
  await expect(page.getByText('待办工作')).toBeHidden()
  await expect(page.getByText('待办工作')).toBeVisible()
  expect(await tile.boundingBox()).toEqual(before)

  // Without to-dos, the tile is at the top from the next start on.
  await page.route('**/todotypes*', (route) => route.fulfill({ json: { result: true, data: [] } }))
  await page.reload()
  await expect(page.getByText('待办工作')).toHaveCount(0)
  const top = await tile.boundingBox()
  await practice.delay({ path: '/role' }, 3000)
  await page.reload()
  await expect(tile).toBeVisible()
  expect(await tile.boundingBox()).toEqual(top)
})

test('saves the shortcuts on the server, and shows the saved ones again if that fails', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await button(page, '更多').click()
  await button(page, '移除报损单').click()
  await button(page, '添加统配入库单').click()
  await button(page, '完成').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  const [saved] = await practice.requests({ path: '/saveShortcuts' })
  expect(saved?.query.shortcuts).toBe('shopOrderBill,distributionInBill,shopCheckBill,shopStockInBill')

  await practice.refuse({ path: '/saveShortcuts' }, { message: '保存失败' })
  await button(page, '更多').click()
  await button(page, '移除统配入库单').click()
  await button(page, '完成').click()
  await expect(page.getByText('保存失败')).toBeVisible()
  await button(page, '确认').click()
  await button(page, '更多').click()
  await expect(button(page, '移除统配入库单')).toBeVisible()
})

test('loads nothing more after the parameters failed, and retries when home is tapped', async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await page.getByText('报表', { exact: true }).click()
  await practice.refuse({ path: '/systemParams/taxes' }, { message: '税率读取失败' })
  const before = await practice.requests({ path: '/function/shortcuts' })
  await page.getByText('主页', { exact: true }).click()
  await expect(page.getByText('税率读取失败')).toBeVisible()
  await button(page, '确认').click()
  await expect(page.getByText('单据类型')).toBeHidden()
  expect(await practice.requests({ path: '/function/shortcuts' })).toHaveLength(before.length)

  await page.getByText('主页', { exact: true }).click()
  await expect(page.getByText('单据类型')).toBeVisible()
})

test('updates date and to-dos at midnight while it stays open', async ({ page, practice }) => {
  await page.clock.install({ time: '2026-03-05T23:30:00+08:00' })
  await signIn(page, practice)
  await expect(page.getByText('2026年03月05日 星期四')).toBeVisible()
  const todos = { path: '/todotypes', m: 'getList' }
  await expect.poll(() => practice.requests(todos)).toHaveLength(1)
  await page.clock.fastForward('45:00')
  await expect(page.getByText('2026年03月06日 星期五')).toBeVisible()
  await expect.poll(() => practice.requests(todos)).toHaveLength(2)
})

test("the report tab says that it is empty, also if the permissions can't be loaded", async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  await practice.delay({ path: '/function' }, 2000)
  await practice.refuse({ path: '/function' }, { message: '权限读取失败' })
  await page.getByText('报表', { exact: true }).click()
  const empty = page.getByText('暂无可查看的报表')
  await expect(empty).toBeVisible()
  await expect(page.getByText('权限读取失败')).toBeVisible()
  await expect(empty).toBeVisible()
})

test('the customer edition edits its shortcuts among all modules', async ({ page, practice }) => {
  await practice.settings({ systemParams: { customVersion: 'ED_BIRCH' } })
  await submitSignIn(page, practice)
  await button(page, '全部').click()
  await page.getByText('编辑').click()
  await button(page, '添加其他出库单').click()
  await button(page, '完成').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await page.goBack()
  await expect(button(page, '其他出库单')).toBeVisible()
})

test('the customer edition aligns its to-dos, with or without a picture', async ({ page, practice }) => {
  await practice.settings({ systemParams: { customVersion: 'ED_BIRCH' } })
  await submitSignIn(page, practice)
  await page.getByText('待办工作').click()
  const startOf = async (entry: string) =>
    (await page.getByText(entry, { exact: true }).first().boundingBox())?.x
  const withPicture = await startOf('直送退货单')
  expect(await startOf('直送入库单')).toBe(withPicture)
  // The entries below a to-do are indented.
  expect(await startOf('待处理')).toBeGreaterThan(withPicture ?? Infinity)
})

test('finds an item by a scanned code, and goes on with the next', async ({ page, practice }) => {
  await signIn(page, practice, { server: 'cld' })
  await button(page, '品项查询').click()
  await button(page, '扫码').click()
  await scan(page, '1101')
  await expect(page.getByText('土豆')).toBeVisible()
  await button(page, '继续').click()
  await expect(page.getByText('请扫码')).toBeVisible()
  await scan(page, '1001')
  await expect(page.getByText('上海青')).toBeVisible()
  await button(page, '关闭').click()

  // A code that is scanned into the field is looked up at once.
  await page.getByPlaceholder('输入条码').focus()
  await scan(page, '1101')
  await expect(page.getByText('土豆')).toBeVisible()
})

test('changes the password and the text size', async ({ page, practice }) => {
  await signIn(page, practice)
  await button(page, '我的').click()
  await page.getByText('修改密码').click()
  await page.getByPlaceholder('请输入原密码').fill('123456')
  await page.getByPlaceholder('请输入新密码').fill('new')
  await page.getByPlaceholder('请确认新密码').fill('new')
  await loseAnswer(page, 'PUT', /changePwd/)
  await button(page, '确认').click()
  await closeAlert(page, '请求失败！')
  await button(page, '确认').click()
  await answer(page, '原密码错误')
  await closeAlert(page, '上次提交结果未知，当前密码可能是旧密码，也可能是上次的新密码')
  await page.getByPlaceholder('请输入原密码').fill('new')
  await page.getByPlaceholder('请输入新密码').fill('newer')
  await page.getByPlaceholder('请确认新密码').fill('newer')
  await button(page, '确认').click()
  await expect(page.getByText('密码修改成功')).toBeVisible()
  await page.locator('.van-dialog').getByRole('button').click()
  await expect(page).toHaveURL(/#\/main\/home$/)

  await button(page, '我的').click()
  await page.getByText('系统设置').click()
  await page.getByText('字体大小').click()
  await page.getByText('大', { exact: true }).click()
  await page.reload()
  await expect(page.locator('html')).toHaveAttribute('data-font-size-type', 'large')
})

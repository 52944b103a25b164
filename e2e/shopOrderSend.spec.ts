import type { Page } from '@playwright/test'
import { answer, button, closeAlert, pick, rowOf, type } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const card = (page: Page, goods: string, unit = '千克') =>
  page.locator('article', { hasText: goods }).filter({ hasText: unit })
const orderOf = (page: Page, store: string) => page.locator('.ticked-cell', { hasText: store })
const box = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true })

async function search(page: Page, text: string): Promise<void> {
  await page.getByPlaceholder('请输入搜索关键词').last().fill(text)
  await page.keyboard.press('Enter')
}

async function openList(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice, { account: 'center' })
  await page.goto('/#/shopOrderSend')
  await expect(page.locator('article')).toHaveCount(4)
}

async function openOrders(page: Page, goods: string): Promise<void> {
  await card(page, goods).getByText('查看详情').click()
  await expect(page.getByText(`品项名称：${goods}`)).toBeVisible()
}

/** Returns a field of the stored orders for some goods, one value per store. */
async function heldOf(practice: Practice, goods: string, field: string) {
  const { bills } = await practice.held('orderedGoods')
  const lines = bills.flatMap(({ details }) => details)
  const nameOf = (record: unknown) => (record as { name: string }).name
  return lines
    .filter(({ goodsDTO, unitDTO }) => nameOf(goodsDTO) === goods && nameOf(unitDTO) === '千克')
    .map((line) => line[field])
}

test('sets amounts and suppliers store by store, and dispatches them once', async ({ page, practice }) => {
  await openList(page, practice)
  await rowOf(page, '配送属性').click()
  await pick(page, '直送')
  // The list is reloaded after a change of its goods, whether they are ticked or not.
  await card(page, '土豆').click()
  await openOrders(page, '土豆')

  // The user searches for one store after the other; saving includes them all.
  await search(page, '梧桐')
  await expect(orderOf(page, '河滨广场店')).toHaveCount(0)
  await type(orderOf(page, '梧桐路店').locator('input'), '7')
  await search(page, '河滨')
  await expect(orderOf(page, '梧桐路店')).toHaveCount(0)
  await type(orderOf(page, '河滨广场店').locator('input'), '5')
  await orderOf(page, '河滨广场店').getByRole('button', { name: '供货商：' }).click()
  await pick(page, '海利水产行')
  await expect(orderOf(page, '河滨广场店')).toContainText('海利水产行')
  await search(page, '')
  await expect(orderOf(page, '梧桐路店').locator('input')).toHaveValue('7')
  await expect(orderOf(page, '河滨广场店').locator('input')).toHaveValue('5')

  // The supplier of one store can't be changed, not even by setting all lines at once.
  await box(page, '全选').click()
  await button(page, '批量设置').click()
  await pick(page, '永顺鲜肉批发')
  await answer(page, '确定要保存吗?')
  await closeAlert(page, '保存成功')
  expect(await heldOf(practice, '土豆', 'waitAmount')).toEqual([7, 5, 4])
  const suppliers = ['永顺鲜肉批发', '永顺鲜肉批发', '青禾蔬菜合作社']
  expect(await heldOf(practice, '土豆', 'supplierDTO')).toMatchObject(suppliers.map((name) => ({ name })))

  await page.goBack()
  await answer(page, '是否关闭页面?')
  await expect(card(page, '土豆')).toContainText('分派汇总数：16 千克')
  await button(page, '分派').click()
  await expect(page.getByText('请选择汇总的品项后，再进行分派！')).toBeVisible()
  await card(page, '土豆').click()
  await button(page, '分派').click()
  await answer(page, '确定要分派吗?')
  await closeAlert(page, '分派成功')
  expect(await heldOf(practice, '土豆', 'sentAmount')).toEqual([7, 5, 4])
  // The rest isn't dispatched together with the next goods.
  await expect(card(page, '土豆')).toContainText('分派汇总数：4 千克')
  await expect(card(page, '土豆').getByRole('checkbox')).not.toBeChecked()
})

test('dispatches nothing a second time if the response is lost', async ({ page, practice }) => {
  await openList(page, practice)
  await card(page, '东北大米').click()
  await page.route(/m=goodsSend/, async (route) => {
    // The request that reloads the list fails too.
    await practice.break({ m: 'pageList4ShopOrderSend' }, 'error')
    await route.fetch()
    await route.abort()
  })
  await button(page, '分派').click()
  await answer(page, '确定要分派吗?')
  // Both failures are shown, one after the other.
  const retry = page.getByText('请求失败，点击重新加载')
  await expect(async () => {
    await answer(page, '请求失败！')
    await expect(retry).toBeVisible({ timeout: 1000 })
  }).toPass()
  await expect(page.locator('article')).toHaveCount(0)
  await retry.click()
  await expect(page.locator('article')).toHaveCount(3)
  expect(await heldOf(practice, '东北大米', 'sentAmount')).toEqual([50])
})

const moved = '单据状态已改变，请核对后再操作'

test("two users who dispatch the same goods keep each other's changes", async ({ page, practice }) => {
  await openList(page, practice)
  await openOrders(page, '土豆')
  /** A colleague changes the orders of 大学城店. */
  const colleagueSets = (line: object) => practice.change({ resource: 'orderedGoods', line })
  const saveAll = async () => {
    await button(page, '保存').click()
    await answer(page, '确定要保存吗?')
    await closeAlert(page, '保存成功')
  }

  await colleagueSets({ waitAmount: 3 })
  await type(orderOf(page, '梧桐路店').locator('input'), '7')
  await saveAll()
  expect(await heldOf(practice, '土豆', 'waitAmount')).toEqual([7, 6, 3])

  // Both have changed the same store: one the supplier, the other the amount.
  await colleagueSets({ supplierDTO: { id: 'p2', name: '永顺鲜肉批发' } })
  await type(orderOf(page, '大学城店').locator('input'), '2')
  await saveAll()
  expect(await heldOf(practice, '土豆', 'waitAmount')).toEqual([7, 6, 2])
  expect((await heldOf(practice, '土豆', 'supplierDTO'))[2]).toMatchObject({ id: 'p2' })
})

test('dispatches and cancels only what the user has seen', async ({ page, practice }) => {
  await openList(page, practice)
  const colleagueSets = (waitAmount: number) =>
    practice.change({ resource: 'orderedGoods', line: { waitAmount } })
  await card(page, '土豆').click()
  await colleagueSets(3)
  await button(page, '分派').click()
  await answer(page, '确定要分派吗?')
  await closeAlert(page, moved)
  await expect(card(page, '土豆')).toContainText('分派汇总数：19 千克')
  expect(await practice.requests({ m: 'goodsSend' })).toEqual([])

  const giveUp = async () => {
    await button(page, '不分派').click()
    await answer(page, '选择不分派后')
  }
  // An order arrives while the user ticks all that there are.
  const orderOfDay = (businessDate: number) =>
    practice.change({ resource: 'orderedGoods', bill: { businessDate } })
  await orderOfDay(Date.UTC(2020))
  await openOrders(page, '土豆')
  await expect(page.locator('.ticked-cell')).toHaveCount(2)
  await box(page, '选择所有明细').click()
  await orderOfDay(Date.now())
  await giveUp()
  await closeAlert(page, moved)
  await expect(page.locator('.ticked-cell')).toHaveCount(3)

  await box(page, '全选').click()
  await box(page, '全选').click()
  await orderOf(page, '大学城店').getByRole('checkbox').click()
  await colleagueSets(1)
  await giveUp()
  await closeAlert(page, moved)
  await expect(orderOf(page, '大学城店').locator('input')).toHaveValue('1')
  await giveUp()
  await closeAlert(page, '不分派成功')
  await expect(page.locator('.ticked-cell')).toHaveCount(2)
})

test('sets usual suppliers only for goods that the chosen filter has listed', async ({ page, practice }) => {
  await openList(page, practice)
  await card(page, '东北大米').click()
  await practice.break({ m: 'pageList4ShopOrderSend' }, 'error')
  await rowOf(page, '配送属性').click()
  await pick(page, '直送')
  await closeAlert(page, '请求失败')
  const setSuppliers = async () => {
    await button(page, '更多').click()
    await page.getByText('获取默认供货商').click()
  }
  await setSuppliers()
  await closeAlert(page, moved)
  expect(await practice.requests({ m: 'pageList4SendSetSupplier' })).toEqual([])
  await setSuppliers()
  await expect(page.getByText('获取默认供货商成功!')).toBeVisible()
})

test('cancels only the ticked orders, unless all of them are meant', async ({ page, practice }) => {
  await practice.settings({ rights: { 'shopOrderSend.SysNoSendReason': true } })
  await openList(page, practice)
  await openOrders(page, '土豆')
  const giveUp = async () => {
    await button(page, '不分派').click()
    await page.getByPlaceholder('请输入不分派原因').fill('缺货')
    await button(page, '确定').click()
    await closeAlert(page, '不分派成功')
  }
  await box(page, '选择所有明细').click()
  await orderOf(page, '大学城店').getByRole('checkbox').click()
  await orderOf(page, '河滨广场店').getByRole('checkbox').click()
  await expect(box(page, '选择所有明细')).not.toBeChecked()
  await giveUp()
  await expect(page.locator('.ticked-cell')).toHaveCount(2)
  expect(await heldOf(practice, '土豆', 'noSendMemo')).toEqual(['缺货', undefined, undefined])

  await search(page, '河滨')
  await expect(page.locator('.ticked-cell')).toHaveCount(1)
  await box(page, '选择所有明细').click()
  await giveUp()
  expect(await heldOf(practice, '土豆', 'noSendMemo')).toEqual(['缺货', '缺货', undefined])

  await search(page, '')
  await expect(orderOf(page, '大学城店')).toBeVisible()
  const texts = (await practice.requests({ m: 'pageList4Send' })).map(
    ({ body }) => (body as { detailText: string | null }).detailText,
  )
  expect([texts[0], texts.at(-1)]).toEqual([null, ''])
  await expect(box(page, '选择所有明细')).not.toBeChecked()
  await box(page, '选择所有明细').click()
  await giveUp()
  await expect(page.locator('.ticked-cell')).toHaveCount(0)
  const orders = await practice.requests({ m: 'goodsNoSend' })
  expect(orders.map(({ body }) => (body as { checkAll: boolean }).checkAll)).toEqual([false, false, true])
})

test('filters by warehouses of the chosen centre, and clears them together with it', async ({
  page,
  practice,
}) => {
  await practice.settings({ systemParams: { centres: 2 } })
  await openList(page, practice)
  const lastBody = async () => (await practice.requests({ m: 'pageList4ShopOrderSend' })).at(-1)?.body
  expect(await lastBody()).toMatchObject({ shopId: null, centerId: null })

  await button(page, '搜索').click()
  await rowOf(page, '发货仓库').click()
  await expect(page.getByText('请先选择配送中心!')).toBeVisible()
  await page.goBack()
  await rowOf(page, '配送中心').click()
  await pick(page, '城东配送中心')
  await button(page, '搜索').click()
  await rowOf(page, '发货仓库').click()
  await pick(page, '蔬菜库')
  await button(page, '确定').last().click()
  await expect(rowOf(page, '发货仓库')).toContainText('蔬菜库')
  await rowOf(page, '品项小类').click()
  await pick(page, '粮油')
  await button(page, '确定').last().click()
  await expect(rowOf(page, '品项小类')).toContainText('粮油')
  await button(page, '确定').click()
  await expect(page.locator('article')).toHaveCount(1)
  expect(await lastBody()).toMatchObject({ centerHouseId: 'c01h1', goostypeso: 't42', billNo: null })

  await rowOf(page, '配送中心').click()
  await pick(page, '城西配送中心')
  await button(page, '搜索').click()
  await expect(rowOf(page, '发货仓库')).toContainText('请选择')
  await expect(rowOf(page, '品项小类')).toContainText('粮油')
  await button(page, '重置').click()
  await button(page, '确定').click()
  await expect(page.locator('article')).toHaveCount(4)
  expect(await lastBody()).toMatchObject({ shopId: 'c02', centerHouseId: null, goostypeso: null })
})

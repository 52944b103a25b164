import type { Page } from '@playwright/test'
import { answer, button, closeAlert, lineOf, pick, rowOf, scan, weigh } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

const soySauce = '6904001000000'
const cabbage = '6901002000000'
const potatoes = '6901101000000'

async function openList(page: Page, practice: Practice): Promise<void> {
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.goto('/#/centerCheckBill4cld')
  await expect(page.locator('article')).toHaveCount(2)
}

async function openBill(page: Page, practice: Practice): Promise<void> {
  await openList(page, practice)
  await page.locator('article', { hasText: '蔬菜库' }).click()
  await expect(page.getByText('明细：4')).toBeVisible()
}

const goodsOf = (page: Page, goods: string) => page.locator('.picker-row', { hasText: goods })

/** Replaces the amount in the open keypad. */
async function key(page: Page, amount: string): Promise<void> {
  const typed = page.locator('.count-pad .marked strong')
  while ((await typed.innerText()) !== '0') await button(page, '删除').last().click()
  for (const digit of amount) await button(page, digit).click()
  await expect(typed).toHaveText(amount)
}

async function save(page: Page): Promise<void> {
  await button(page, '保存').click()
  await answer(page, '确定要保存该单据吗?')
  await expect(page.getByText('保存成功')).toBeVisible()
}

/** Returns the stored counts of the newest bill, in one or two units. */
async function storedCounts(practice: Practice): Promise<[goods: unknown, counts: string][]> {
  const { bills } = await practice.held('centerCheckBill4cld')
  return (bills.at(-1)?.details ?? []).map((line) => {
    const { name } = line.goodsDTO as { name: string }
    const second = line.busUnit1 === line.busUnit2 ? '' : ` ${line.busFactAmount2}`
    return [name, `${line.busFactAmount1}${second}`]
  })
}

test('makes a bill, and picks and counts the goods of its plan', async ({ page, practice }) => {
  await practice.settings({ systemParams: { unCheckDoWay: '3' } })
  await openList(page, practice)
  await button(page, '添加单据').click()
  await expect(rowOf(page, '业务日期')).toContainText('23:59')
  await expect(rowOf(page, '未盘品项')).toContainText('实盘结零')
  await expect(rowOf(page, '未盘品项').locator('.van-icon')).toHaveCount(0)
  await button(page, '生成单据').click()
  await expect(page.getByText('请先选择盘点仓库!')).toBeVisible()
  await rowOf(page, '盘点仓库').click()
  await pick(page, '蔬菜库')
  await rowOf(page, '盘点分类').click()
  await pick(page, '周盘')
  await button(page, '生成单据').click()
  await answer(page, '确定生成单据吗?')
  await expect(page).toHaveURL(/centerCheckBill4cldDetails\?orderId=/)
  const posts = await practice.requests({ verb: 'POST', path: '/accounts/c01/centerCheckBill4cld' })
  const made = posts.find(({ path }) => path.endsWith('/centerCheckBill4cld'))?.body
  expect(made).toMatchObject({ accountDTO: {}, costType: null, groupFlag: 1, details: [] })
  expect(made).not.toHaveProperty('detailAdd')

  await button(page, '添加品项').click()
  // The count starts with the booked amount.
  await goodsOf(page, '大白菜').getByText('1002').click()
  await expect(page.locator('.count-pad')).toContainText('11')
  await key(page, '8.5')
  await button(page, '下一个').click()
  await expect(page.locator('.count-pad')).toContainText('小葱')
  await button(page, '收起键盘').click()
  await expect(goodsOf(page, '小葱').getByRole('checkbox')).not.toBeChecked()
  // Goods can only join the bill with their line data.
  await practice.refuse({ path: '/items/details' }, { message: '查询失败' })
  await goodsOf(page, '胡萝卜').getByRole('checkbox').click()
  await answer(page, '查询失败')
  await expect(goodsOf(page, '胡萝卜').getByRole('checkbox')).not.toBeChecked()

  await practice.refuse({ verb: 'POST', path: '/centerCheckBill4cld' }, { message: '库存正在结转' })
  await button(page, '确定').click()
  await answer(page, '库存正在结转')
  await button(page, '确定').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(page.getByText('明细：1')).toBeVisible()
  await expect(page.locator('.popup-page')).toHaveCount(0)
  expect(await storedCounts(practice)).toEqual([['大白菜', '8.5']])

  // The picker also lists the goods that the bill already has, and their counts can be changed there.
  await button(page, '更多').last().click()
  await page.getByText('追加', { exact: true }).click()
  await expect(page.getByText('追加品项')).toBeVisible()
  await goodsOf(page, '生抽酱油').getByRole('checkbox').click()
  await button(page, '确定').click()
  await expect(page.getByText('明细：2')).toBeVisible()
  await expect(page.locator('.popup-page')).toHaveCount(0)
  await button(page, '添加品项').click()
  await goodsOf(page, '大白菜').getByRole('button', { name: '8.5' }).click()
  await key(page, '0')
  await button(page, '收起键盘').click()
  await button(page, '确定').click()
  await expect(lineOf(page, '大白菜')).toContainText('实盘数量：0 千克')
  expect(await storedCounts(practice)).toEqual([
    ['大白菜', '0'],
    ['生抽酱油', '0 0'],
  ])
})

test('keeps the ticks of goods on the bill in the picker, and stores the count of a batch', async ({
  page,
  practice,
}) => {
  await openList(page, practice)
  const { bills } = await practice.held('centerCheckBill4cld')
  const goodsDTO = bills.at(-1)?.details[0]?.goodsDTO
  // All lines become batches of the same goods.
  await practice.change({ resource: 'centerCheckBill4cld', line: { goodsDTO } })
  await page.locator('article', { hasText: '蔬菜库' }).click()
  await button(page, '添加品项').click()
  const potatoRow = goodsOf(page, '土豆')
  await potatoRow.getByRole('checkbox').click()
  await expect(potatoRow.getByRole('checkbox')).toBeChecked()
  await potatoRow.getByText('1101').click()
  await key(page, '7')
  await button(page, '收起键盘').click()
  await button(page, '确定').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect((await storedCounts(practice))[0]).toEqual(['土豆', '7'])
})

test("replaces no colleague's counts unseen, neither from the picker nor after a lost answer", async ({
  page,
  practice,
}) => {
  const colleagueCounts = (busFactAmount1: number) =>
    practice.change({ resource: 'centerCheckBill4cld', line: { busFactAmount1 } })
  await openBill(page, practice)
  await button(page, '添加品项').click()
  await goodsOf(page, '土豆').getByRole('button', { name: '12' }).click()
  await key(page, '7')
  await button(page, '收起键盘').click()
  await colleagueCounts(30)
  await button(page, '确定').click()
  await closeAlert(page, '他人已保存：土豆 30千克，请核对后再保存')
  await button(page, '确定').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect((await storedCounts(practice)).slice(0, 1)).toEqual([['土豆', '7']])

  const setToZero = async () => {
    await button(page, '更多').last().click()
    await page.getByText('实盘为0').click()
    await answer(page, '确定进行实盘为0操作吗?')
  }
  await practice.break({ m: 'changeFactNum' }, 'error')
  await setToZero()
  await closeAlert(page, '请求失败！')
  await colleagueCounts(40)
  await button(page, '更多').last().click()
  await closeAlert(page, /他人已修改：土豆 40千克/)
  await setToZero()
  await expect(page.getByText('操作成功')).toBeVisible()
})

test.describe('stores every count, whatever happens to a save in the background', () => {
  const silent = { verb: 'POST', path: '/accounts/c01/centerCheckBill4cld' } as const

  for (const [how, fault] of [
    ['slow', (practice: Practice) => practice.delay(silent, 3000)],
    ['refused', (practice: Practice) => practice.refuse(silent, { message: '单据正在被处理' })],
    ['cut off', (practice: Practice) => practice.break(silent, 'error')],
  ] as const) {
    test(how, async ({ page, practice }) => {
      await openBill(page, practice)
      await fault(practice)
      await lineOf(page, '土豆').getByRole('button', { name: '千克' }).click()
      await key(page, '7')
      await button(page, '下一个').click()
      if (how !== 'slow') await button(page, '确认').click()
      await page.locator('.count-pad').getByText('瓶').click()
      await key(page, '9')
      await page.locator('.shade').click({ position: { x: 100, y: 600 } })
      await expect(page.locator('.count-pad')).toBeHidden()
      await save(page)
      expect(await storedCounts(practice)).toEqual([
        ['土豆', '7'],
        ['生抽酱油', '2 9'],
        ['三黄鸡', '3'],
        ['洋葱', '0'],
      ])
    })
  }
})

test('audits at once what was counted and saved in the background', async ({ page, practice }) => {
  await openBill(page, practice)
  await lineOf(page, '土豆').getByRole('button', { name: '千克' }).click()
  await key(page, '7')
  await button(page, '收起键盘').click()
  await expect.poll(async () => (await storedCounts(practice))[0]).toEqual(['土豆', '7'])
  await button(page, '审核').click()
  await answer(page, '确定要审核该单据吗?')
  await page.getByText('未扫码品项数量不变').click()
  await expect(page.getByText('审核成功')).toBeVisible()
})

test('counts with keypad, handheld, camera and scale, audits, and opens the gains and comes back', async ({
  page,
  practice,
}) => {
  test.slow()
  await page.clock.install()
  await openBill(page, practice)
  await weigh(page, '土豆', 13.5)
  await expect(lineOf(page, '土豆')).toContainText('实盘数量：13.5 千克')
  await lineOf(page, '洋葱').getByRole('button', { name: '千克' }).click()
  await key(page, '20')
  await button(page, '收起键盘').click()

  await button(page, '搜索品项').click()
  await button(page, '扫码').last().click()
  const prompt = page.getByText('当前盘点仓库：蔬菜库')
  await expect(prompt).toBeVisible()
  await scan(page, soySauce)
  // A scanned bottle is counted as one bottle, although the goods are also counted in boxes.
  await expect(rowOf(page, '盘点单位1：')).toContainText('瓶')
  await button(page, '继续').click()
  await expect(prompt).toBeVisible()
  await scan(page, cabbage)
  await expect(page.getByText('当前盘点单没有此品项')).toBeVisible()
  await expect(button(page, '完成')).toHaveCount(0)
  await button(page, '关闭').click()
  await expect(page.locator('.popup-page')).toHaveCount(1)
  await expect(lineOf(page, '生抽酱油').last()).toContainText('已扫码')
  await button(page, '保存').last().click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(page.locator('.popup-page')).toHaveCount(0)

  await button(page, '扫码').click()
  await page.evaluate((code) => (window.playedDevices.cameraCode = code), cabbage)
  // After going back, no question about the code appears.
  await practice.delay({ path: '/scancode' }, 1000)
  const answered = page.waitForResponse(/scancode/)
  await button(page, '扫码').last().click()
  await expect(page.locator('.popup-page')).toHaveCount(2)
  await page.goBack()
  await answered
  await page.waitForTimeout(300)
  await expect(page.getByText('是否添加?')).toBeHidden()
  await button(page, '扫码').last().click()
  await answer(page, '当前盘点单没有此品项, 是否添加?')
  await page.getByText('数量：', { exact: true }).click()
  await key(page, '9')
  await button(page, '收起键盘').click()
  await page.evaluate((code) => (window.playedDevices.cameraCode = code), potatoes)
  await button(page, '继续').click()
  await expect(rowOf(page, '品项名称：')).toContainText('土豆')
  await page.getByText('覆盖').click()
  await button(page, '完成').click()
  await expect(page.locator('.popup-page')).toHaveCount(1)
  await button(page, '保存').last().click()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(await storedCounts(practice)).toEqual([
    ['土豆', '1'],
    ['生抽酱油', '2 6'],
    ['三黄鸡', '3'],
    ['洋葱', '20'],
    ['大白菜', '9'],
  ])

  await practice.refuse({ m: 'validate4Check' }, { errorCode: '3', message: '有品项未盘点,是否审核?' })
  await button(page, '审核').click()
  await answer(page, '有品项未盘点,是否审核?')
  await page.getByText('未扫码品项数量不变').click()
  await expect(page.getByText('审核成功')).toBeVisible()
  await button(page, '去盘盈单').click()
  await expect(page.getByText('总金额：')).toBeVisible()
  await expect(lineOf(page, '洋葱')).toContainText('盘盈数量：')
  await button(page, '去盘点单').click()
  await expect(button(page, '反审')).toBeVisible()
  const number = (await page.locator('h1').textContent()) ?? ''
  await button(page, '去盘盈单').click()
  await expect(page.getByText('总金额：')).toBeVisible()
  await button(page, '返回').click()
  await expect(page.locator('article', { hasText: number })).toContainText('已审核')
})

test('filters and audits in the list', async ({ page, practice }) => {
  await openList(page, practice)
  const lastSearch = async (resource: string) =>
    (await practice.requests({ verb: 'POST', path: `/${resource}/users` })).at(-1)?.body as object
  expect(await lastSearch('centerCheckBill4cld')).toMatchObject({ billStateFlag: '0', weightState: null })

  await button(page, '批量操作').click()
  await page.locator('article', { hasText: '冻品库' }).click()
  await practice.refuse({ m: 'batchCheck' }, { message: '单据不能审核' })
  const searches = await practice.requests({ path: '/centerCheckBill4cld/users' })
  await button(page, '批量审核').click()
  await answer(page, '确定要审核已选择单据吗?')
  await page.getByText('未扫码品项数量为0').click()
  await answer(page, '单据不能审核')
  // Before the audit, the list was only checked for changes; it stays as it is, with its ticks.
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(1)
  expect(await practice.requests({ path: '/centerCheckBill4cld/users' })).toHaveLength(searches.length + 2)
  await button(page, '批量审核').click()
  await answer(page, '确定要审核已选择单据吗?')
  await page.getByText('未扫码品项数量为0').click()
  await expect(page.getByText('审核成功')).toBeVisible()
  const [, audit] = await practice.requests({ m: 'batchCheck' })
  expect(audit).toMatchObject({
    query: { unScanItemFlag: '2' },
    body: { ids: expect.stringMatching(/^bill\d+$/) },
  })
})

test('leads from a loss to its count, and asks before unsaved counts are lost on the way back', async ({
  page,
  practice,
}) => {
  await openBill(page, practice)
  await button(page, '审核').click()
  await answer(page, '确定要审核该单据吗?')
  await page.getByText('未扫码品项数量不变').click()
  await expect(page.getByText('审核成功')).toBeVisible()
  await page.goto('/#/main/home')
  await page.goto('/#/centerCheckOut4cld')
  await expect(page.locator('article')).toContainText('元')
  await button(page, '搜索').click()
  await rowOf(page, '盘点仓库').click()
  await expect(page.getByText('请先选择配送中心!')).toBeVisible()
  await rowOf(page, '配送中心').click()
  await pick(page, '城东配送中心')
  await rowOf(page, '盘点仓库').click()
  await pick(page, '蔬菜库')
  await button(page, '确定').click()
  await page.locator('article').click()
  await expect(lineOf(page, '三黄鸡')).toContainText('盘亏数量：8')
  const searches = await practice.requests({ verb: 'POST', path: '/centerCheckOutBll4cld/users' })
  expect(searches.at(-1)?.body).toMatchObject({ sendOrganId: 'c01', outHouseId: 'c01h1' })

  await button(page, '去盘点单').click()
  await button(page, '反审').click()
  await answer(page, '确定要反审该单据吗?')
  await expect(page.getByText('反审成功')).toBeVisible()
  // Weights and memos are only saved when the user saves the bill.
  await lineOf(page, '三黄鸡').getByLabel('编辑').click()
  await page.getByPlaceholder('请输入备注').fill('少两只')
  await button(page, '保存').last().click()
  await expect(page.locator('.popup-page')).toHaveCount(0)
  await button(page, '返回').click()
  await answer(page, '当前单据已修改')
  await expect(page.getByText('暂无可查看的订单')).toBeVisible()
  const { bills } = await practice.held('centerCheckBill4cld')
  expect(bills.at(-1)?.details).toContainEqual(expect.objectContaining({ memo: '少两只' }))
})

import { amountOf, answer, button, lineOf, pick, type, weigh } from './support/bill'
import { openTransfer, openTransfers } from './support/centreTransfers'
import { expect, test } from './support/practice'

const saved = { verb: 'PUT', path: '/centerInside4cld/' } as const

test('filters the list and audits in a batch', async ({ page, practice }) => {
  await openTransfers(page, practice)
  await page.getByText('审核状态').click()
  await page.getByText('待审核', { exact: true }).last().click()
  await expect(page.locator('article')).toHaveCount(1)
  await page.getByText('审核状态').click()
  await page.getByText('全部', { exact: true }).last().click()

  await button(page, '搜索').click()
  await page.getByText('出库仓库').click()
  await expect(page.getByText('请先选择配送中心')).toBeVisible()
  await page.getByText('配送中心', { exact: true }).click()
  await pick(page, '城东配送中心')
  for (const label of ['出库仓库', '入库仓库']) {
    await page.getByText(label, { exact: true }).click()
    await pick(page, '干调库')
    await expect(page.getByText('仓库检索')).toBeHidden()
  }
  await button(page, '确定').click()
  await expect(page.getByText('出入库仓库不能相同!')).toBeVisible()
  await page.getByText('入库仓库', { exact: true }).click()
  await pick(page, '蔬菜库')
  await button(page, '确定').click()
  await expect(page.locator('article')).toHaveCount(2)

  await button(page, '批量操作').click()
  await button(page, '批量审核').click()
  await expect(page.getByText('请选择要审核的单据')).toBeVisible()
  await button(page, '全选').click()
  await button(page, '批量审核').click()
  await answer(page, '确定要审核所选单据？')
  await expect(page.locator('article', { hasText: '已审核' })).toHaveCount(2)
  const [audit] = await practice.requests({ m: 'batchCheck' })
  expect(Object.keys(audit?.body ?? {})).toEqual(['0', '1'])
})

test('makes a bill of picked goods', async ({ page, practice }) => {
  await openTransfers(page, practice)
  await button(page, '添加单据').click()
  await button(page, '生成单据').click()
  await expect(page.getByText('请先选择出库仓库!')).toBeVisible()
  for (const [label, house] of [
    ['出库仓库', '干调库'],
    ['入库仓库', '蔬菜库'],
  ] as const) {
    await page.getByText(label, { exact: true }).click()
    await pick(page, house)
  }

  // Creating a bill without lines opens the picker first.
  await button(page, '生成单据').click()
  await page.getByText('上海青').click()
  await button(page, '5').click()
  await button(page, '下一个').click()
  await button(page, '2').click()
  await button(page, '上一个').click()
  await button(page, '确定').click()
  await expect(page.getByText('明细：2')).toBeVisible()

  await expect(page.getByText('选择品项')).toBeHidden()
  await button(page, '返回').click()
  await answer(page, '当前单据未生成')
  await answer(page, '确定生成单据吗?')
  await expect(page.getByText('生成单据成功')).toBeVisible()
  await expect(page).toHaveURL(/centerInside4cldDetails\?orderId=/)
  const sent = await practice.requests({ verb: 'POST', path: '/centerInside4cld' })
  const create = sent.find(({ path }) => path.endsWith('/centerInside4cld'))
  expect(create?.body).toMatchObject({
    detailAdd: [
      { num: 1, busUnitInAmount: 5, goodsDTO: { name: '上海青' } },
      { num: 2, busUnitInAmount: 2, goodsDTO: { name: '大白菜' } },
    ],
    details: [],
    inStore: { id: 'c01h1' },
    inShopDTO: { id: 'c01' },
  })
  await button(page, '返回').click()
  await expect(page.locator('article')).toHaveCount(5)
})

test('edits, saves, submits, audits and takes the audit back', async ({ page, practice }) => {
  await openTransfer(page, practice)
  await amountOf(page, '土豆').fill('0')
  await button(page, '保存').click()
  // The tap only ended the editing and corrected the amount; it didn't press the button.
  await expect(page.getByText('数量不能为0!')).toBeVisible()
  await expect(amountOf(page, '土豆')).toHaveValue('1')
  await expect(page.getByText('确定要保存该单据吗？')).toBeHidden()

  await lineOf(page, '大白菜').getByRole('button', { name: '编辑' }).click()
  await page.getByPlaceholder('请输入备注').fill('轻放')
  await page.getByRole('button', { name: '返回' }).last().click()

  await button(page, '提交').click()
  await answer(page, '确定要提交该单据吗？')
  await expect(page.getByText('提交成功')).toBeVisible()
  const [save] = await practice.requests(saved)
  expect(save?.body).toMatchObject({
    detailAdd: null,
    detailDel: null,
    detailMdf: [{ busUnitInAmount: 1 }, { memo: '轻放' }],
    details: [],
  })

  await practice.refuse({ m: 'editAndCheck' }, { errorCode: 'isToContinue', message: '库存不足，是否继续？' })
  await button(page, '审核').click()
  await answer(page, '确定要审核该单据吗？')
  await answer(page, '库存不足，是否继续？')
  await expect(page.getByText('审核成功')).toBeVisible()
  expect((await practice.requests({ m: 'editAndCheck' }))[1]?.body).toMatchObject({ hasNoticed: true })

  await button(page, '反审').click()
  await answer(page, '确定要反审该单据吗？')
  await expect(button(page, '保存')).toBeVisible()
})

test('loses and doubles nothing when a request fails', async ({ page, practice }) => {
  await openTransfer(page, practice)
  await type(amountOf(page, '土豆'), '7')
  const save = async () => {
    await button(page, '保存').click()
    await answer(page, '确定要保存该单据吗？')
  }
  await practice.break(saved, 'page')
  await save()
  await answer(page, '请求失败！')
  await expect(amountOf(page, '土豆')).toHaveValue('7')
  // The response was lost, so the bill is read before it is saved again.
  await save()
  await expect(page.getByText('保存成功')).toBeVisible()

  // The save succeeds, but reading the bill afterwards fails.
  await type(amountOf(page, '土豆'), '9')
  await practice.refuseAfterwards(page, '/centerInside4cld/bill', 2)
  await save()
  await answer(page, '操作失败')
  await button(page, '保存').click()
  await answer(page, '操作失败')
  await save()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(await practice.requests(saved)).toHaveLength(3)
  await expect(amountOf(page, '土豆')).toHaveValue('9')
})

test('copies a bill, and asks before a changed one is left', async ({ page, practice }) => {
  await openTransfer(page, practice)
  const number = await page.locator('h1').textContent()
  await button(page, '更多').click()
  await page.getByText('复制单据').click()
  await answer(page, '确定要复制该单据吗？')
  await expect(page.locator('h1')).not.toHaveText(number ?? '')

  await type(amountOf(page, '土豆'), '3')
  await button(page, '搜索品项').click()
  await expect(page.getByPlaceholder('请输入搜索关键词')).toBeVisible()
  // The back key closes the search first.
  await page.goBack()
  await expect(page.getByPlaceholder('请输入搜索关键词')).toBeHidden()
  await page.goBack()
  await answer(page, '当前单据已修改')
  await expect(page.locator('article')).toHaveCount(5)
  const save = (await practice.requests(saved)).at(-1)
  expect(save?.body).toMatchObject({ detailMdf: [{ busUnitInAmount: 3 }] })
})

test('neither loses edits on the back key nor sends them twice', async ({ page, practice }) => {
  await openTransfer(page, practice)
  await type(amountOf(page, '土豆'), '3')
  // A second press only closes the question.
  for (const asks of [true, false, true]) {
    await page.goBack()
    await expect(page.getByText('当前单据已修改')).toBeVisible({ visible: asks })
    await expect(page).toHaveURL(/centerInside4cldDetails/)
  }

  await practice.delay(saved, 1000)
  await answer(page, '当前单据已修改')
  await expect(page.getByText('加载中...')).toBeVisible()
  await page.goBack()
  await expect(page.locator('article')).toHaveCount(4)
  expect(await practice.requests(saved)).toHaveLength(1)
})

test('offers to delete a bill without lines, but not if a colleague has added some meanwhile', async ({
  page,
  practice,
}) => {
  await openTransfer(page, practice)
  await button(page, '搜索品项').click()
  await button(page, '全选').click()
  await button(page, '删除').last().click()
  await answer(page, '是否删除？')
  await button(page, '保存').last().click()
  await expect(page.getByText('搜索品项')).toBeHidden()
  await expect(page.getByText('明细：0')).toBeVisible()

  await practice.change({ resource: 'centerInside4cld', bill: { memo: '土豆明天补' } })
  const remove = async () => {
    await button(page, '保存').click()
    await answer(page, '确定要保存该单据吗？')
    await answer(page, '当前单据没有明细,是否要删除该单据吗?')
  }
  await remove()
  await answer(page, '单据状态已改变')
  await remove()
  await expect(page.locator('article')).toHaveCount(3)
})

test('takes an amount from the scale', async ({ page, practice }) => {
  await page.clock.install()
  await openTransfer(page, practice)
  await weigh(page, '土豆', 12.5)
  await expect(amountOf(page, '土豆')).toHaveValue('12.5')
})

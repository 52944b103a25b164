import type { Page } from '@playwright/test'
import { answer, button, lineOf, pick, rowOf } from './support/bill'
import { expect, test, type Practice } from './support/practice'
import { signIn } from './support/signIn'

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

/** Types into the open keypad, in the place of what stands there. */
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

/** What the back office holds of the newest bill, in one or two units. */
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
  // The count begins with what the books say.
  await goodsOf(page, '大白菜').getByText('1002').click()
  await expect(page.locator('.count-pad')).toContainText('11')
  await key(page, '8.5')
  await button(page, '下一个').click()
  await expect(page.locator('.count-pad')).toContainText('小葱')
  await button(page, '收起键盘').click()
  await expect(goodsOf(page, '小葱').getByRole('checkbox')).not.toBeChecked()
  // Without its line data, goods can't join the bill.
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

  // Goods that the bill has are listed with their count, which can be changed here too.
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

test.describe('stores every count, whatever becomes of a save in the background', () => {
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

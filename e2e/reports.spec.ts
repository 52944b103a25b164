import type { Page } from '@playwright/test'
import { expect, test, type Practice } from './support/practice'
import { signIn, type SignIn } from './support/signIn'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last()
const cell = (page: Page, text: string) => page.locator('.lo-cell', { hasText: text }).last()

async function open(page: Page, practice: Practice, label: string, user?: SignIn) {
  await signIn(page, practice, user)
  await page.getByText('报表', { exact: true }).click()
  await page.getByRole('button', { name: label }).click()
  await expect(page.getByRole('heading', { name: label })).toBeVisible()
}

/** Chooses an entry in the lookup of a filter row. */
async function choose(page: Page, row: string, entry: string) {
  await cell(page, row).click()
  await page.locator('.paged-rows').getByText(entry, { exact: true }).click()
}

/** Returns the texts in the drawn rows of a column, with its sum at the end. */
async function column(page: Page, name: string): Promise<string[]> {
  const head = page.locator('.lo-table-head-cell', { hasText: name }).first()
  await head.evaluate((element) => element.scrollIntoView({ inline: 'center' }))
  await expect(head).toBeInViewport()
  // Finds the cells by their position under the header. Columns near the view are drawn a moment later.
  const read = () =>
    head.evaluate((element) => {
      const { left } = element.getBoundingClientRect()
      return [...document.querySelectorAll('.lo-table-cell')]
        .filter((one) => Math.abs(one.getBoundingClientRect().left - left) < 1)
        .map((one) => one.textContent.trim())
    })
  await expect.poll(async () => (await read()).length).toBeGreaterThan(1)
  return read()
}

const reports = [
  { label: '当前库存报表', sum: '金额', needsFilter: true },
  { label: '进销存汇总表', sum: '入库金额' },
  { label: '中心库存价格查询表', sum: '库存数量', needsFilter: true },
  { label: '仓库原料用量差异分析', sum: '期末金额' },
  { label: '门店订货报表', sum: '订货数量' },
  { label: '门店订货表', sum: '金额' },
  { label: '门店到货表', sum: '金额' },
  { label: '门店价格表', needsFilter: true, type: '直营店' },
  { label: '中心当前结存表', sum: '结存含税金额', server: 'cld' },
  { label: '中心分拣统计表', sum: '报货数量', server: 'cld' },
] as const

test.describe('each report', () => {
  // High enough for all rows to be drawn.
  test.use({ viewport: { width: 375, height: 2400 } })

  for (const report of reports) {
    const { label } = report
    test(`${label} opens, filters, sorts, sums and searches`, async ({ page, practice }) => {
      await open(page, practice, label, { server: 'server' in report ? report.server : 'j4' })
      const names = page.locator('.frozen .lo-table-row[data-index]')
      if ('needsFilter' in report) await expect(names).toHaveCount(0)
      else await expect(names.first()).toBeVisible()

      await button(page, '筛选').click()
      if ('type' in report) await choose(page, '门店类型', report.type)
      await button(page, '确定').click()
      await expect(names.first()).toBeVisible()

      if ('sum' in report) {
        await page.locator('.lo-table-head-cell', { hasText: report.sum }).first().dispatchEvent('click')
        const cells = await column(page, report.sum)
        const values = cells.slice(0, -1).map(Number)
        expect(values).toEqual([...values].sort((a, b) => a - b))
        const total = values.reduce((sum, value) => sum + Math.round(value * 100), 0)
        expect(cells.at(-1)).toBe(String(total / 100))
      }

      const name = (await names.last().textContent()) ?? ''
      await page.getByPlaceholder('请输入搜索关键词').fill(name)
      await expect.poll(async () => [...new Set(await names.allTextContents())]).toEqual([name])
    })
  }
})

test('only the reports that the user may view have tiles', async ({ page, practice }) => {
  await practice.settings({ rights: { kc010: true, dqjcb4cld: true } })
  await signIn(page, practice, { account: 'trainee' })
  await page.getByText('报表', { exact: true }).click()
  await expect(page.locator('.reports').getByRole('button')).toHaveText([/当前库存报表/, /中心当前结存表/])
})

test('choosing and clearing reset other entries, and going back undoes both', async ({ page, practice }) => {
  await open(page, practice, '进销存汇总表')
  await button(page, '筛选').click()
  await choose(page, '仓库名称', '厨房库')
  await choose(page, '门店区域', '城北片区')
  await expect(cell(page, '机构名称')).toContainText('请选择')
  await expect(cell(page, '仓库名称')).toContainText('请选择')
  await button(page, '确定').click()
  await expect(page.getByText('请选择机构!')).toBeVisible()

  await choose(page, '机构名称', '北站店')
  await choose(page, '仓库名称', '冷冻库')
  await cell(page, '门店区域').getByRole('button', { name: '清除' }).click()
  await expect(cell(page, '机构名称')).toContainText('请选择')
  await expect(cell(page, '仓库名称')).toContainText('冷冻库')

  await page.goBack()
  await button(page, '筛选').click()
  await expect(cell(page, '机构名称')).toContainText('梧桐路店')
  await expect(cell(page, '仓库名称')).toContainText('请选择')
})

test('a failed lookup can be retried, and stays closed if its response comes too late', async ({
  page,
  practice,
}) => {
  const errors: Error[] = []
  page.on('pageerror', (error) => errors.push(error))
  await open(page, practice, '进销存汇总表')
  await button(page, '筛选').click()
  await cell(page, '起始时间').click()
  await button(page, '取消').click()

  await cell(page, '机构名称').click()
  const rows = page.locator('.paged-rows')
  await expect(rows.getByText('北站店')).toBeVisible()
  await practice.refuse({ path: '/shops', m: 'getShopListByHouseAndShopArea' }, { message: '查询失败' })
  await page.getByPlaceholder('请输入搜索关键词').last().fill('北站')
  await expect(page.getByText('查询失败')).toBeVisible()
  await button(page, '确认').click()
  await rows.getByText('请求失败，点击重新加载').click()
  await expect(rows.getByText('没有更多了')).toBeVisible()
  await rows.getByText('北站店').click()
  await expect(cell(page, '机构名称')).toContainText('北站店')

  await practice.delay({ path: '/houses/report' }, 1000)
  await cell(page, '仓库名称').click()
  await expect(page.getByText('加载中...')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('加载中...')).toBeHidden()
  await expect(page.getByRole('heading', { name: '筛选条件' })).toHaveCount(0)
  await expect(rows).toHaveCount(0)
  expect(errors).toEqual([])
})

test('the request swaps the limits of the stock, and accepts an id of 0', async ({ page, practice }) => {
  await open(page, practice, '当前库存报表')
  await button(page, '筛选').click()
  await page.getByLabel('库存下限').fill('5')
  await page.getByLabel('库存上限').fill('50')
  await button(page, '确定').click()
  await expect(page.locator('.lo-table-row[data-index]').first()).toBeVisible()
  const [stock] = await practice.requests({ verb: 'POST', path: '/report/kc010' })
  expect(stock?.body).toMatchObject({ shopId: 's01', endAmount: 5, startAmount: 50 })
  await column(page, '图片')
  await page.getByRole('button', { name: '查看' }).first().click()
  await expect(page.getByText('没有可查看图片!')).toBeVisible()
  await expect(page.getByText('没有可查看图片!')).toBeHidden()

  await page.goBack()
  await page.getByRole('button', { name: '门店订货表' }).click()
  await button(page, '筛选').click()
  await choose(page, '单据名称', '总仓')
  await expect(cell(page, '单据名称').getByRole('button', { name: '清除' })).toBeVisible()
  await button(page, '确定').click()
  await expect
    .poll(async () => (await practice.requests({ path: '/report/mdgl010' })).at(-1)?.body)
    .toMatchObject({ billName: 0, houseId: '' })
})

test("an incomplete range of amounts can't be confirmed", async ({ page, practice }) => {
  await open(page, practice, '中心当前结存表', { server: 'cld' })
  await button(page, '筛选').click()
  await page.getByLabel('最小数量').fill('5')
  await button(page, '确定').click()
  await expect(page.getByText('请填写结存数量的最大数量')).toBeVisible()
  await expect(page.getByLabel('最小数量').last()).toHaveValue('5')
  await page.getByLabel('最大数量').last().fill('20')
  await button(page, '确定').click()
  await expect(page.getByLabel('最大数量')).toHaveCount(0)
  expect((await practice.requests({ path: '/report/ZXKC_100010', verb: 'POST' })).at(-1)?.body).toMatchObject(
    {
      startAmount: 5,
      endAmount: 20,
      shopName: '',
      makeTimeOn: '',
    },
  )
  // Only goods with a shelf life have a date and time.
  const dates = new Set((await column(page, '生产日期')).map((text) => text.length))
  expect([...dates].sort()).toEqual([0, 19])
})

test('shows, hides and freezes columns, and changes the plan', async ({ page, practice }) => {
  await open(page, practice, '进销存汇总表')
  const frozen = page.locator('.head .frozen .lo-table-head-cell')
  await expect(frozen).toHaveText('品项名称')
  await button(page, '报表方案').click()
  await cell(page, '冻结列').click()
  await page.getByText('机构名称', { exact: true }).last().click()
  await button(page, '品项大类').click()
  await button(page, '确定').click()
  await expect(frozen).toHaveText('机构名称')
  await expect(page.locator('.lo-table-head-cell', { hasText: '品项大类' })).toHaveCount(0)
  const last = (await practice.requests({ verb: 'POST', path: '/report/kc011' })).at(-1)
  expect(last?.body).toMatchObject({ shopId: 's01' })
  expect(last?.body).not.toMatchObject({ validcols: expect.stringContaining('goodBigType') })

  await button(page, '冻结列').click()
  await expect(frozen).toHaveCount(0)
  // Choosing a plan has no effect until it is confirmed.
  const heads = page.locator('.lo-table-head-cell')
  const before = await heads.count()
  for (const end of ['返回', '确定']) {
    await button(page, '报表方案').click()
    await expect(cell(page, '选择报表方案')).toContainText('全部列')
    await cell(page, '选择报表方案').click()
    await page.getByText('常用列', { exact: true }).last().click()
    await expect(button(page, '机构名称')).toHaveAttribute('aria-pressed', 'false')
    await button(page, end).click()
    await expect(page.getByRole('heading', { name: '报表方案' })).toHaveCount(0)
    await expect(heads).toHaveCount(end === '返回' ? before : 8)
  }
  await expect(heads.first()).toHaveText('品项名称')
})

test('columns that failed to load come with the next filter, and there is no sum before', async ({
  page,
  practice,
}) => {
  await practice.refuse({ path: '/report/scheme' }, { message: '方案读取失败' })
  await practice.refuse({ verb: 'POST', path: '/report/kc011' }, { message: '查询失败' })
  await open(page, practice, '进销存汇总表')
  const sums = page.locator('.lo-virtual-table .sum')
  await expect(page.getByText('方案读取失败')).toBeVisible()
  await button(page, '确认').click()
  for (const message of ['查询失败', undefined]) {
    await button(page, '筛选').click()
    if (message) await choose(page, '机构名称', '北站店')
    await button(page, '确定').click()
    if (!message) continue
    await expect(page.getByText(message)).toBeVisible()
    await button(page, '确认').click()
    await expect(page.locator('.lo-table-head-cell').first()).toBeVisible()
    await expect(sums).toHaveText('合计')
  }
  await expect(sums).toHaveText(/^合计\d/)
  await expect(page.locator('.lo-table-row[data-index]').first()).toBeVisible()

  // Taps the sort arrows themselves, which are next to the handle that widens the column.
  const head = page.locator('.lo-table-head-cell', { hasText: '品项大类' })
  await head.locator('.marks').tap()
  await expect(head.locator('.marks.up')).toBeVisible()
})

test('20,000 rows load, sum up and scroll', async ({ page, practice }) => {
  await open(page, practice, '当前库存报表')
  await button(page, '筛选').click()
  await choose(page, '品项类型', '全部历史批次')
  await button(page, '确定').click()
  const row = page.locator('.lo-table-row[data-index]')
  await expect(row.first()).toBeVisible({ timeout: 10_000 })

  const scroller = page.locator('.lo-virtual-table .scroller')
  await scroller.evaluate((element) => (element.scrollTop = element.scrollHeight))
  await expect(page.locator('[data-index="19999"]').first()).toBeInViewport()
  expect(await row.count()).toBeLessThan(300)
  await page.locator('.lo-table-head-cell', { hasText: '库存数量' }).dispatchEvent('click')
  await expect(page.locator('[data-index="0"]').first()).toBeInViewport()
  const amounts = (await column(page, '库存数量')).slice(0, -1).map(Number)
  expect(amounts).toEqual([...amounts].sort((a, b) => a - b))
})

test('leaving a report while it loads cancels the request and its loading indicator', async ({
  page,
  practice,
}) => {
  await practice.delay({ verb: 'POST', path: '/report/kc011' }, 60_000)
  await open(page, practice, '进销存汇总表')
  await expect(page.getByText('加载中...')).toBeVisible()
  await expect.poll(async () => (await practice.requests({ path: '/report/kc011' })).length).toBe(1)
  await page.goBack()
  await expect(page.getByRole('heading', { name: '报表中心' })).toBeVisible()
  await expect(page.getByText('加载中...')).toBeHidden()
  await page.getByRole('button', { name: '进销存汇总表' }).click()
  await expect(page.locator('.lo-table-row[data-index]').first()).toBeVisible()
})

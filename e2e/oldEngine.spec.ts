import { OldPage, runsHere } from './support/oldEngine'
import { expect, test } from './support/practice'

test('works in the web view of the oldest handhelds', async ({ practice, baseURL, context }) => {
  test.skip(!runsHere, 'the old engine is a program for Linux on x64')
  test.skip(Boolean(process.env.E2E_BASE_URL), 'only the built pages run in the old engine')
  test.slow()
  const off = { 'shopStockInBill.billMemoRequired': false, 'shopStockInBill.sysStockProductionDate': false }
  await practice.settings({ rights: off })
  const page = await OldPage.launch(baseURL ?? '', context)
  try {
    await page.goto('/')
    await page.fill('请输入网址', practice.address('j4'))
    await page.fill('请输入账号', 'store')
    await page.fill('请输入密码', '123456')
    await page.tap('登录')

    await page.tap('采购入库单')
    await page.tap('青禾蔬菜合作社')
    await page.fill('15', '18')
    await page.find('62.82')
    // Automatic margins and gaps are replaced there, which has moved single amounts out of their column.
    const lefts = await page.evaluate(() =>
      [...document.querySelectorAll('.line-cell input')].map((input) => input.getBoundingClientRect().left),
    )
    expect(new Set(lefts).size).toBe(1)
    await page.tap('添加品项')
    await page.tap('添加仓库')
    await page.tap('冷冻库')
    await page.tap('上海青')
    for (const key of ['4', '确定', '保存']) await page.tap(key)
    await page.find('明细：4')
    for (const key of ['保存', '确认']) await page.tap(key)
    const saved = { detailAdd: [{ busUnitInAmount: 4 }], detailMdf: [{ busUnitInAmount: 18 }] }
    await expect
      .poll(() => practice.requests({ verb: 'PUT', path: '/stockinbills/' }))
      .toMatchObject([{ body: saved }])

    // There was nothing to lose, so going back asks nothing.
    await page.tap('搜索品项')
    await page.tap('返回')
    await page.find('搜索品项')

    await page.goto('/#/foodSamples')
    await page.tap('未处理')
    await page.tap('打印')
    await page.tap('确认')
    await page.find('打印成功')

    await page.goto('/#/main/report')
    await page.tap('进销存汇总表')
    await page.find('合计')
    expect(page.errors).toEqual([])
  } finally {
    await page.close()
  }
})

import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { billFamilies, type BillFamily } from '../src/core/pure/billFamilies'
import { reportCatalogue } from '../src/core/pure/reportCatalogue'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'
import { unreadable } from './support/unreadable'

const font = readFileSync(new URL('support/squares.ttf', import.meta.url)).toString('base64')

/**
 * Makes Chinese characters as wide as on phones, whatever fonts this machine has. Text sizes
 * change without a transition.
 */
const style = `
  @font-face { font-family: squares; src: url(data:font/ttf;base64,${font}) }
  body, button, input, textarea { font-family: squares !important }
  *, ::before, ::after { transition: none !important }`

/** On-premises families that only a centre's users have. */
const ofCentres = ['uniformDistributionOut', 'shopOrderSend', 'stockApplySend', 'shopStraightOrderBill']

/** Families whose bills are only created by the audit of a stocktake. */
const emptyLists = ['centerCheckIn4cld', 'centerCheckOut4cld']

/** Replaces names and figures with the longest ones that a back office is likely to contain. */
function stretch(value: unknown, name = '', holder = ''): unknown {
  if (Array.isArray(value)) return value.map((one) => stretch(one, name))
  if (value && typeof value === 'object') {
    return Object.fromEntries(Object.entries(value).map(([field, one]) => [field, stretch(one, field, name)]))
  }
  if (typeof value === 'number' && !holder.startsWith('unit')) {
    if (/amount\d?$/i.test(name)) return 12345.67
    if (/price$/i.test(name)) return 1234.56
    if (/money/i.test(name)) return 1234567.89
  }
  if (typeof value === 'string' && name === 'name') {
    if (/^goods(DTO)?$/.test(holder)) return `${value}（去根净菜，冷链直达，每筐十五千克）A级`
    if (/shop|house|rdc|supplier/i.test(holder)) return `${value}（城东购物中心二楼）`
  }
  return value
}

/** Goes through screens like a user, and collects everything that is unreadable there. */
class Walk {
  readonly faults: string[] = []
  private underWay = 0
  private loads = 0

  constructor(private readonly page: Page) {
    page.on('request', () => this.underWay++)
    page.on('requestfinished', () => this.underWay--)
    page.on('requestfailed', () => this.underWay--)
  }

  async prepare(): Promise<void> {
    await this.page.route('**/mbapi/**', async (route) => {
      const response = await route.fetch()
      await route.fulfill({ response, json: stretch(await response.json()) })
    })
    await this.page.addInitScript((text) => {
      addEventListener('DOMContentLoaded', () => {
        document.head.append(Object.assign(document.createElement('style'), { textContent: text }))
      })
    }, style)
  }

  async open(path: string): Promise<void> {
    await this.page.goto(`/?${++this.loads}#/${path}`)
    await expect(this.page.locator('#app > *').first()).toBeVisible()
    await this.settle()
  }

  async settle(): Promise<void> {
    const moving = '.van-toast, [class*="-enter-active"], [class*="-leave-active"]'
    for (let quiet = 0; quiet < 3; await this.page.waitForTimeout(30)) {
      const isBusy =
        this.underWay > 0 || (await this.page.locator(moving).filter({ visible: true }).count()) > 0
      quiet = isBusy ? 0 : quiet + 1
    }
  }

  async look(screen: string): Promise<void> {
    await this.settle()
    for (const fault of await unreadable(this.page)) this.faults.push(`${screen}: ${fault}`)
  }

  /** Presses the first of these buttons that exists. */
  async press(...names: string[]): Promise<boolean> {
    for (const name of names) {
      const button = this.page.getByRole('button', { name, exact: true }).last()
      if (!(await button.isVisible())) continue
      await button.click()
      await this.settle()
      return true
    }
    return false
  }

  async openBill(): Promise<void> {
    await this.page.locator('article').first().click()
    await this.settle()
  }

  async tap(selector: string): Promise<boolean> {
    const first = this.page.locator(selector).filter({ visible: true }).first()
    if (!(await first.isVisible())) return false
    await first.click()
    await this.settle()
    return true
  }
}

/** Goes from the button that adds goods to the keypad, including the pages that ask for a warehouse. */
async function walkToKeypad(walk: Walk, name: string): Promise<void> {
  const steps = [
    () => walk.tap('.picker-row'),
    () => walk.tap('.paged-rows .van-cell'),
    () => walk.press('编辑品项', '添加仓库', '添加发货仓库'),
  ]
  for (let count = 1; count < 5; count++) {
    await walk.look(`${name} goods ${count}`)
    let goesOn = false
    for (const step of steps) goesOn ||= await step()
    if (!goesOn) break
    if (await walk.tap('.keypad-keys [aria-label="删除"]')) return walk.look(`${name} keypad`)
  }
}

/** Visits all screens of a family. The new bill comes last, because it asks before it is left. */
async function walkThrough(walk: Walk, { list, create }: BillFamily): Promise<void> {
  await walk.open(list)
  await walk.look(`${list} list`)
  if (await walk.press('搜索')) {
    await walk.look(`${list} filter`)
    await walk.press('返回')
  }
  if (!emptyLists.includes(list)) {
    await walk.openBill()
    await walk.look(`${list} bill`)
    if (await walk.press('搜索品项')) {
      await walk.look(`${list} search`)
      await walk.press('返回')
    }
    if (await walk.press('编辑', '查看')) {
      await walk.look(`${list} line`)
      await walk.press('返回')
    }
    if (await walk.press('称重')) {
      await walk.look(`${list} scale`)
      await walk.press('返回')
    }
    if (await walk.press('查看供货商明细>')) {
      await walk.look(`${list} quotes`)
      await walk.press('返回')
    }
    if (await walk.press('添加品项')) await walkToKeypad(walk, list)
  }
  if (create) {
    await walk.open(create)
    await walk.look(`${list} new bill`)
    if (await walk.press('导入单据')) await walk.look(`${list} import`)
  }
}

test('the check finds text that is cut, broken, covered or faint, and buttons that are too small', async ({
  page,
}) => {
  await page.setContent(`
    <style>${style} p { width: 60px; margin: 0; font-size: 16px }</style>
    <p style="overflow: hidden">1234567.89</p>
    <p style="overflow-wrap: anywhere">7654321.89</p>
    <p style="width: 20px">千克</p>
    <p style="width: 70px">99.5 千克</p>
    <p class="van-button">分派并结束</p>
    <p style="width: 50px">净重累计：</p>
    <div class="bill-btn" style="width: 100px">
      <div><button style="width: 100px; height: 40px">打印</button><button style="height: 40px">保存</button></div>
    </div>
    <b role="switch" style="display: block; width: 40px; height: 40px; background: #ddd"></b>
    <p style="margin-bottom: -1em">下雨</p>
    <p>下雪</p>
    <input value="1234.56" style="width: 30px" />
    <div style="box-shadow: inset 0 0 0 1px #777"><input value="1" style="height: 40px" /></div>
    <p style="overflow: auto; white-space: nowrap">this scrolls to its end</p>
    <p class="goods-name" style="overflow: hidden; white-space: nowrap">a name has its end elsewhere</p>
    <p style="color: #999">淡</p>
    <p style="color: #888; font-size: 24px">大</p>
    <p style="color: #555; background: linear-gradient(#fff, #aaa); opacity: 0.8">渐</p>
    <button style="width: 60px; height: 30px">小</button>
    <button style="position: relative; width: 60px; height: 30px">
      <b style="position: absolute; inset: -7px"></b>够
    </button>`)
  const faults = await unreadable(page)
  expect(faults.map((fault) => fault.replace(/ in .*: | \(.*/g, ' ').trim())).toEqual([
    'cut 1234567.89',
    'broken 7654321.89',
    'broken 千克',
    'broken 99.5 千克',
    'broken 分派并结束',
    'broken 净重累计：',
    'overlaid 下雨 | 下雪',
    'wide 打印',
    'cut 1234.56',
    'faint 淡',
    'faint 渐',
    'faint frame of 1234.56',
    'faint switch',
    'small 1234.56',
    'small 小',
  ])
})

test('shows every part of a date picker', async ({ page, practice }) => {
  const walk = new Walk(page)
  await walk.prepare()
  await signIn(page, practice)
  await walk.open('stockInBill')
  await walk.press('搜索')
  await walk.tap('.van-cell .figure')
  await expect(page.locator('.van-picker')).toBeVisible()
  await walk.look('date picker')
  expect(walk.faults.join('\n')).toBe('')
})

test('shows all to-dos, questions and the fields for a new password', async ({ page, practice }) => {
  const walk = new Walk(page)
  await walk.prepare()
  await signIn(page, practice)
  await walk.look('home')
  await walk.open('changePassWord')
  await walk.look('password')
  await walk.open('stockInBill')
  await walk.openBill()
  await walk.press('保存')
  await expect(page.getByText('确定要保存该单据吗?')).toBeVisible()
  await walk.look('question')
  expect(walk.faults.join('\n')).toBe('')
})

test('keeps amounts beside their labels on narrow phones, even if the lines can be ticked', async ({
  page,
  practice,
}) => {
  const walk = new Walk(page)
  await walk.prepare()
  await signIn(page, practice, { server: 'cld', account: 'center' })
  await page.setViewportSize({ width: 320, height: 667 })
  await walk.open('stockInBill4cld')
  await walk.openBill()
  await walk.press('搜索品项')
  const row = page.locator('.popup-page .row', { has: page.getByText('数量：', { exact: true }) }).first()
  const [label = 0, amount = 0] = await row
    .locator('.label, input')
    .evaluateAll((parts) => parts.map((part) => part.getBoundingClientRect().bottom))
  expect(amount - label).toBeLessThan(20)
})

for (const [server, reports] of Object.entries({
  j4: reportCatalogue.filter(({ path }) => !path.endsWith('4cld')),
  cld: reportCatalogue.filter(({ path }) => path.endsWith('4cld')),
})) {
  test(`shows all figures of the reports: ${server}`, async ({ page, practice }) => {
    test.setTimeout(300_000)
    const walk = new Walk(page)
    await walk.prepare()
    await signIn(page, practice, { server: server as 'j4' | 'cld' })
    // Columns get their width when a report opens. Here they need the most room.
    await page.addInitScript(() => localStorage.setItem('fontSizeType', 'large'))
    for (const { path, label } of reports) {
      await page.setViewportSize({ width: 320, height: 667 })
      await walk.open(path.slice(1))
      await walk.look(label)
    }
    // Names may be cut: the user can widen their column. Rows may be covered by the sums: they scroll.
    const figures = walk.faults.filter((fault) => /cut in .*lo-table-cell: [\d .:/-]+ \(/.test(fault))
    expect(figures.join('\n')).toBe('')
  })
}

const families = Object.values<BillFamily>(billFamilies)
const users = [
  { server: 'cld', account: 'center', lists: families.filter(({ list }) => list.endsWith('4cld')) },
  { server: 'j4', account: 'center', lists: families.filter(({ list }) => ofCentres.includes(list)) },
  {
    server: 'j4',
    account: 'store',
    lists: families.filter(({ list }) => !/4cld$/.test(list) && !ofCentres.includes(list)),
  },
] as const

/** The number of families per sign-in. */
const SHARE = 4

for (const { server, account, lists } of users) {
  for (let first = 0; first < lists.length; first += SHARE) {
    const share = lists.slice(first, first + SHARE)
    test(`shows all texts of ${share.map(({ title }) => title).join('、')}`, async ({ page, practice }) => {
      test.setTimeout(300_000)
      const walk = new Walk(page)
      await walk.prepare()
      await signIn(page, practice, { server, account })
      for (const family of share) await walkThrough(walk, family)
      expect(walk.faults.join('\n')).toBe('')
    })
  }
}

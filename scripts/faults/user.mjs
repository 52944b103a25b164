import { randomUUID } from 'node:crypto'

export const wait = (ms) => new Promise((done) => setTimeout(done, ms))

/** Runs in the page: what stands over the screen, and what is asked. */
function look() {
  const isShown = (element) => {
    if (element.closest('[class*="-leave-active"]')) return false
    const { width, height } = element.getBoundingClientRect()
    return width > 0 && height > 0 && getComputedStyle(element).visibility !== 'hidden'
  }
  const textsOf = (selector) =>
    [...document.querySelectorAll(selector)].filter(isShown).map((element) => element.innerText.trim())
  return {
    toast: textsOf('.van-toast').join(' '),
    dialog: textsOf('.van-dialog__message').join(' '),
    choices: textsOf('.van-action-sheet__item:not(.van-action-sheet__item--disabled)').map(
      (text) => text.split('\n')[0],
    ),
    isSignedOut: [...document.querySelectorAll('[placeholder="请输入密码"]')].some(isShown),
  }
}

/** Runs in the page: the lines, typed values, cards and buttons of the screen. */
function readScreen() {
  const textsOf = (selector) =>
    [...document.querySelectorAll(selector)].map((element) => element.innerText.replace(/\s+/g, ' '))
  return JSON.stringify({
    lines: /明细：\d+/.exec(document.body.innerText)?.[0],
    fields: [...document.querySelectorAll('.line-cell input')].map(({ value }) => value),
    cards: textsOf('article'),
    buttons: textsOf('.bill-btn button'),
  })
}

/** Ids, numbers and times differ between two runs. */
const blank = (text) =>
  text
    .replace(/[A-Z]{2,4}\d{8}/g, '#')
    .replace(/\b(bill|line|picture)\d+/g, '$1#')
    .replace(/\d{4}-\d\d-\d\d( \d\d:\d\d(:\d\d)?)?/g, '@')

const isRecord = (value) => typeof value === 'object' && value !== null && !Array.isArray(value)

/**
 * Times differ between two runs, figures may be numbers or texts, and what a record names counts by its name.
 * One without a name is a line of a line.
 */
const plainValue = (value) => {
  if (isRecord(value)) return value.id && value.name ? value.name : plainFields({ ...value, id: undefined })
  if (Array.isArray(value)) return value.map(plainValue)
  return value > 1e12 ? '@' : (value ?? '') === '' ? undefined : String(value)
}
const plainFields = (record) =>
  Object.fromEntries(
    Object.keys(record)
      .sort()
      .map((name) => [name, plainValue(record[name])]),
  )

/** A bill's header or a line as text, without what differs between two runs. */
const plain = ({ id: _id, ...fields }) => blank(JSON.stringify(plainFields(fields)))

/** A phone for one user after the other. It keeps the pages, which take longer to load than most actions. */
export async function unpackPhone(browser, host) {
  const context = await browser.newContext({
    // Tall enough for all lines of a bill: what is far from the view isn't drawn.
    viewport: { width: 375, height: 2000 },
    hasTouch: true,
    isMobile: true,
    reducedMotion: 'reduce',
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
  })
  context.setDefaultTimeout(20_000)
  return { context, host }
}

/** Somebody with a phone and a back office of their own, who says yes to every question. */
export class User {
  /** Toasts and questions; the latter begin with "?". */
  seen = []
  /** The requests of the clean run, and what the back office held after each. */
  calls = []
  stages = []
  errors = []
  met = false
  isStuck = false
  /** The sheet that is open offers nothing of what the action chooses. */
  lacksChoice = false
  /** Requests under way, for code as well as for the server. */
  #open = new Set()

  constructor(host, action) {
    this.host = host
    this.action = action
    this.family = action.family
  }

  /**
   * On a phone that has the pages already, but nothing else of those who had it before. `signedIn` is what
   * an earlier sign-in for the same action has left.
   */
  static async enter({ context, host }, action, signedIn) {
    const user = new User(host, action)
    user.context = context
    await context.addCookies([{ name: 'practice-world', value: randomUUID(), url: `http://${host}` }])
    if (action.settings) await user.control('settings', action.settings)
    user.page = await context.newPage()
    user.page.on('request', (request) => user.#open.add(request))
    for (const end of ['requestfinished', 'requestfailed']) {
      user.page.on(end, (request) => user.#open.delete(request))
    }
    user.page.on('pageerror', (error) => user.errors.push(String(error)))
    if (signedIn) await user.#signInAgain(signedIn)
    else await user.#signIn()
    return user
  }

  get #server() {
    return this.family.isCloud ? `${this.host}/vovad` : this.host
  }

  async #signIn() {
    const { page, host, family } = this
    await page.addInitScript(() => localStorage.clear())
    await page.goto(`http://${host}/`)
    await page.getByPlaceholder('请输入网址').fill(this.#server)
    await page.getByPlaceholder('请输入账号').fill(family.account)
    await page.getByPlaceholder('请输入密码').fill('123456')
    await this.press('登录')
    await page.getByText('单据类型').waitFor()
    this.signedIn = await page.evaluate(() => {
      const { $pinia } = document.querySelector('#app').__vue_app__.config.globalProperties
      return { storage: { ...localStorage }, loginer: { ...$pinia.state.value.root.loginer } }
    })
  }

  /** A sign-in that has expired begins again with the password, unless the server knows the device. */
  async #signInAfterwards() {
    const password = this.page.getByPlaceholder('请输入密码')
    await password.fill('123456', { timeout: 1000 }).catch(() => {})
    if (await password.isVisible()) await this.press('登录').catch(() => {})
    await wait(350)
  }

  /** Spares the page the sign-in screen. */
  async #signInAgain({ storage, loginer }) {
    const { page, host, family } = this
    const data = { username: family.account, password: '123456', deviceId: storage.deviceId }
    const answer = await this.context.request.post(`http://${this.#server}/mbapi/login/`, { data })
    const { loginFlag } = (await answer.json()).data.accounts[0]
    await page.addInitScript(
      (entries) => {
        localStorage.clear()
        Object.assign(localStorage, entries)
      },
      { ...storage, loginFlag },
    )
    await page.goto(`http://${host}/#/main/home`)
    await page.getByText('单据类型').waitFor()
    // Some of it is known only until the app is closed.
    await page.evaluate(
      (fields) => {
        const { $pinia } = document.querySelector('#app').__vue_app__.config.globalProperties
        Object.assign($pinia.state.value.root.loginer, fields)
      },
      { ...loginer, loginFlag },
    )
  }

  async leave() {
    await this.page.close()
    await this.context.unrouteAll({ behavior: 'ignoreErrors' })
    await this.control('reset')
  }

  async control(name, data = {}) {
    const answer = await this.context.request.post(`http://${this.host}/practice/${name}`, { data })
    return (await answer.json()).data
  }

  /** What the back office holds of the family. Orders that leave no trace in a bill are counted. */
  async held() {
    const { counts = [], lastOf } = this.action
    const { bills, pictures } = await this.control('held', { resource: this.family.resource })
    // The long bill is there to be measured.
    const short = bills.filter(({ details }) => details.length < 100)
    const texts = short.map(({ details, ...header }) =>
      [plain(header), ...details.map(plain).sort()].join('\n'),
    )
    const requests = (m) => this.control('requests', { m })
    const orders = await Promise.all(counts.map(async (m) => (await requests(m)).length))
    const last = lastOf && lastOf.read((await requests(lastOf.m)).at(-1)?.body)
    return { bills: texts.sort(), pictures, orders, last }
  }

  /** Opens the list, and the newest bill unless the action starts elsewhere, and edits it. */
  async begin() {
    const { page, family, action } = this
    await page.evaluate((path) => {
      // As the home screen does it: an address that is typed has no place in the router's history.
      const app = document.querySelector('#app').__vue_app__
      void app.config.globalProperties.$router.push(path)
    }, `/${family.list}`)
    await page.locator('article').first().waitFor()
    if (action.change) await this.control('change', { resource: family.resource, bill: action.change })
    if (action.start) await action.start(this)
    else await this.openBill()
    for (const edit of action.edits ?? []) await edit(this)
    await this.settle()
    this.seen = []
  }

  async openBill() {
    await this.page.locator('article').first().click()
    await this.page.getByText(this.family.sign ?? /^明细：\d/).waitFor()
  }

  /** From now on requests are noted, or one of them meets the fault. */
  async watch(fault) {
    const counts = {}
    await this.context.route('**/mbapi/**', async (route) => {
      const request = route.request()
      const { pathname, searchParams } = new URL(request.url())
      const path = blank(pathname).replace(/^.*\/mbapi/, '')
      const name = `${request.method()} ${path} ${searchParams.get('m') ?? ''}`.trim()
      counts[name] = (counts[name] ?? 0) + 1
      const key = `${name} #${counts[name]}`
      try {
        if (!fault) await this.#note(route, key)
        else if (key === fault.key) await this.#meet(route, fault.mode)
        else await route.continue()
      } catch {
        // The page has given the request up.
      }
    })
  }

  async #note(route, key) {
    const place = this.calls.push(key) - 1
    const response = await route.fetch()
    this.stages[place] = await this.held()
    await route.fulfill({ response })
  }

  async #meet(route, mode) {
    this.met = true
    if (mode === 'unsent') return route.abort()
    if (mode === 'refused' || mode === 'expired') {
      const data = { message: 'refused', ...(mode === 'expired' && { errorCode: '402' }) }
      return route.fulfill({ json: { result: false, data, message: 'refused' } })
    }
    const response = await route.fetch()
    if (mode === 'unanswered') return route.abort()
    await wait(400)
    await this.page.evaluate(() => history.back())
    await wait(900)
    await route.fulfill({ response })
  }

  /** Answers what comes up until nothing happens any more. */
  async settle() {
    const { page, action } = this
    const tap = (selector, text) =>
      page
        .locator(selector, { hasText: text })
        .last()
        .click({ timeout: 4000 })
        .catch(() => {})
    let quiet = 0
    let shown = []
    for (const end = Date.now() + 40_000; quiet < 6; await wait(60)) {
      if (Date.now() > end) {
        this.isStuck = true
        return
      }
      const { toast, dialog, choices, isSignedOut } = await page.evaluate(look)
      // A toast may be gone before the question over it is answered.
      const texts = [dialog && `?${dialog}`, toast].filter((text) => text && !text.includes('加载中'))
      this.seen.push(...texts.filter((text) => !shown.includes(text)))
      shown = texts
      const choice = choices.find((name) => action.choose?.includes(name))
      if (dialog) {
        await tap(`.van-dialog__${action.decline?.includes(dialog) ? 'cancel' : 'confirm'}`)
        // It fades out, or another one takes its place.
        for (let turn = 0; turn < 8 && (await page.evaluate(look)).dialog === dialog; turn++) await wait(50)
        shown = [toast]
      } else if (choice) {
        await tap('.van-action-sheet__item', choice)
        await wait(350)
      } else if (isSignedOut) {
        await this.#signInAfterwards()
      }
      // What is done already is no longer among the choices.
      this.lacksChoice = !choice && choices.length > 0
      quiet = dialog || choice || isSignedOut || toast || this.#open.size ? 0 : quiet + 1
    }
  }

  /** Does what the action is about; false when it isn't offered. */
  act() {
    return this.action.act ? this.action.act(this) : this.press(this.action.press ?? this.action.name)
  }

  /** Presses a button, which may stand behind "更多"; false when there is none. */
  async press(name, within = this.page) {
    const button = within.getByRole('button', { name, exact: true }).last()
    const more = within.locator('.bill-btn').getByRole('button', { name: '更多', exact: true })
    if (await button.isVisible()) return button.click().then(() => true)
    if (!(await more.isVisible())) return false
    await more.click()
    const rows = this.page.locator('.van-action-sheet__item')
    await rows.last().waitFor()
    await wait(350)
    const row = rows.filter({ hasText: new RegExp(`^${name}$`) }).last()
    if (await row.isVisible()) return row.click().then(() => true)
    await this.page.getByText('取消', { exact: true }).last().click()
    await wait(350)
    return false
  }

  place() {
    return this.page.evaluate(() => location.hash.split('?')[0])
  }

  async hasLeft() {
    return !this.action.isInList && (await this.place()) === `#/${this.family.list}`
  }

  async screen() {
    return blank(await this.page.evaluate(readScreen))
  }
}

import type { Browser, Locator, Page, Request, Route } from '@playwright/test'
import { openScreen, pressIfOffered } from './bill'
import { blank, heldBy, type Held } from './held'
import { Practice } from './practice'
import { signIn, type SignIn } from './signIn'

export const wait = (ms: number) => new Promise((done) => setTimeout(done, ms))

type Settings = Parameters<Practice['settings']>[0]
type Step = (user: User) => unknown

/** A family of bills, and the account that works on them. */
export interface Family extends SignIn {
  /** The route of its list. */
  list: string
  resource: string
  /** Text that shows that a bill is open; by default its number of lines. */
  sign?: string
  settings?: Settings
}

/** An action on a bill: by default, pressing the button `name`. */
export interface Action {
  name: string
  /** The button's label, if it differs from `name`. */
  press?: string
  /** Replaces pressing the button; returns false if the action isn't available. */
  act?(user: User): Promise<boolean>
  settings?: Settings
  /** Changes that a colleague makes to the newest bill before. */
  change?: object
  /** Opens the place where the action begins; by default the newest bill. */
  start?: Step
  edits?: readonly Step[]
  /** The entries to choose in action sheets. */
  choose?: readonly string[]
  /** The questions to decline. */
  decline?: readonly string[]
  /** The action shows no success message. */
  silent?: boolean
  /** The message of a repeated attempt when the previous one has completed the action. */
  nothingLeft?: string
  isInList?: boolean
  /** Operations that leave no trace in a bill: their number and the last content are compared instead. */
  counts?: readonly string[]
  /** Reads the body of the last request with this `m`, if there was one. */
  lastOf?: { m: string; read(body: unknown): unknown }
}

export type Mode = 'refused' | 'expired' | 'unsent' | 'unanswered' | 'left'

export interface Fault {
  /** Verb, path and number of the request. */
  key: string
  mode: Mode
}

/** Runs in the page: returns the open messages, questions and choices. */
function look() {
  const isShown = (element: Element) => {
    if (element.closest('[class*="-leave-active"]')) return false
    const { width, height } = element.getBoundingClientRect()
    return width > 0 && height > 0 && getComputedStyle(element).visibility !== 'hidden'
  }
  const textsOf = (selector: string) =>
    [...document.querySelectorAll<HTMLElement>(selector)]
      .filter(isShown)
      .map((element) => element.innerText.trim())
  return {
    toast: textsOf('.van-toast').join(' '),
    dialog: textsOf('.van-dialog__message').join(' '),
    choices: textsOf('.van-action-sheet__item:not(.van-action-sheet__item--disabled)').map((text) =>
      text.replace(/\n[^]*/, ''),
    ),
    isSignedOut: [...document.querySelectorAll('[placeholder="请输入密码"]')].some(isShown),
  }
}

/** Runs in the page: returns the screen's lines, field values, cards and buttons. */
function readScreen() {
  const textsOf = (selector: string) =>
    [...document.querySelectorAll<HTMLElement>(selector)].map((element) =>
      element.innerText.replace(/\s+/g, ' '),
    )
  return JSON.stringify({
    lines: /明细：\d+/.exec(document.body.innerText)?.[0],
    fields: [...document.querySelectorAll<HTMLInputElement>('.line-cell input')].map(({ value }) => value),
    cards: textsOf('article'),
    buttons: textsOf('.bill-btn button'),
  })
}

/** A user with a phone and a back office of his own, who confirms every question. */
export class User {
  /** The toasts and questions so far; questions begin with "?". */
  seen: string[] = []
  /** The requests of a run without a fault, and the stored data after each. */
  readonly calls: string[] = []
  readonly stages: Held[] = []
  readonly errors: string[] = []
  hasMetFault = false
  isStuck = false
  /** The open action sheet has none of the entries to choose. */
  lacksChoice = false
  /** The cards that the first attempt ticked. */
  ticked?: string[]
  /** Pending requests, including those for code. */
  private readonly open = new Set<Request>()

  private constructor(
    readonly page: Page,
    readonly practice: Practice,
    readonly family: Family,
    readonly action: Action,
  ) {
    page.on('request', (request) => this.open.add(request))
    page.on('requestfinished', (request) => this.open.delete(request))
    page.on('requestfailed', (request) => this.open.delete(request))
    page.on('pageerror', (error) => this.errors.push(String(error)))
  }

  static async enter(browser: Browser, family: Family, action: Action): Promise<User> {
    const context = await browser.newContext()
    const page = await context.newPage()
    const practice = await Practice.open(context)
    for (const { settings } of [family, action]) if (settings) await practice.settings(settings)
    await signIn(page, practice, family)
    return new User(page, practice, family, action)
  }

  async leave(): Promise<void> {
    await this.page.close()
    await this.practice.reset()
    await this.page.context().close()
  }

  held(): Promise<Held> {
    return heldBy(this.practice, this.family, this.action)
  }

  /** Opens the list, then the newest bill unless the action begins elsewhere, and makes the edits. */
  async begin(): Promise<void> {
    const { page, family, action } = this
    await openScreen(page, family.list)
    await page.locator('article').first().waitFor()
    if (action.change) await this.practice.change({ resource: family.resource, bill: action.change })
    if (action.start) await action.start(this)
    else await this.openBill()
    for (const edit of action.edits ?? []) await edit(this)
    await this.settle()
    this.seen = []
  }

  async openBill(): Promise<void> {
    await this.page.locator('article').first().click()
    await this.page.getByText(this.family.sign ?? /^明细：\d/).waitFor()
  }

  /** From now on, records the requests, or applies the fault to one of them. */
  async watch(fault: Fault | undefined): Promise<void> {
    const counts: Record<string, number> = {}
    await this.page.route('**/mbapi/**', async (route) => {
      const request = route.request()
      const { pathname, searchParams } = new URL(request.url())
      const path = blank(pathname).replace(/^.*\/mbapi/, '')
      const name = `${request.method()} ${path} ${searchParams.get('m') ?? ''}`.trim()
      counts[name] = (counts[name] ?? 0) + 1
      const key = `${name} #${counts[name]}`
      try {
        if (!fault) await this.note(route, key)
        else if (key === fault.key) await this.meet(route, fault.mode)
        else await route.continue()
      } catch {
        // The page has cancelled the request.
      }
    })
  }

  private async note(route: Route, key: string): Promise<void> {
    const place = this.calls.push(key) - 1
    const response = await route.fetch()
    this.stages[place] = await this.held()
    await route.fulfill({ response })
  }

  private async meet(route: Route, mode: Mode): Promise<void> {
    this.hasMetFault = true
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

  /** Answers questions and choices until nothing happens any more. */
  async settle(): Promise<void> {
    const { page, action } = this
    const tap = (selector: string, hasText?: string) =>
      page
        .locator(selector, { hasText })
        .last()
        .click({ timeout: 4000 })
        .catch(() => {})
    let quiet = 0
    let shown: string[] = []
    for (const end = Date.now() + 40_000; quiet < 6; await wait(60)) {
      if (Date.now() > end) {
        this.isStuck = true
        return
      }
      const { toast, dialog, choices, isSignedOut } = await page.evaluate(look)
      // A toast can disappear before the question over it is answered, so both are recorded.
      const texts = [dialog && `?${dialog}`, toast].filter((text) => text && !text.includes('加载中'))
      this.seen.push(...texts.filter((text) => !shown.includes(text)))
      shown = texts
      const choice = choices.find((name) => action.choose?.includes(name))
      if (dialog) {
        await tap(`.van-dialog__${action.decline?.includes(dialog) ? 'cancel' : 'confirm'}`)
        // Waits until the dialog fades out or another one replaces it.
        for (let turn = 0; turn < 8 && (await page.evaluate(look)).dialog === dialog; turn++) await wait(50)
        shown = [toast]
      } else if (choice) {
        await tap('.van-action-sheet__item', choice)
        await wait(350)
      } else if (isSignedOut) {
        await this.signInAfterwards()
      }
      // Completed steps are no longer among the choices.
      this.lacksChoice = !choice && choices.length > 0
      quiet = dialog || choice || isSignedOut || toast || this.open.size ? 0 : quiet + 1
    }
  }

  /** Types the password after an expired sign-in, unless the server signs the device in silently. */
  private async signInAfterwards(): Promise<void> {
    const password = this.page.getByPlaceholder('请输入密码')
    await password.fill('123456', { timeout: 1000 }).catch(() => {})
    if (await password.isVisible()) await this.press('登录').catch(() => {})
    await wait(350)
  }

  /** Performs the action; returns false if it isn't available. */
  act(): Promise<boolean> {
    return this.action.act?.(this) ?? this.press(this.action.press ?? this.action.name)
  }

  press(name: string, within?: Locator): Promise<boolean> {
    return pressIfOffered(this.page, name, within)
  }

  place(): Promise<string> {
    return this.page.evaluate(() => location.hash.replace(/\?.*/, ''))
  }

  async hasLeft(): Promise<boolean> {
    return !this.action.isInList && (await this.place()) === `#/${this.family.list}`
  }

  /** Reads the screen. What differs from `due` gets some time: after a lost answer, the app asks again by itself. */
  async screen(due?: string): Promise<string> {
    const read = async () => blank(await this.page.evaluate(readScreen))
    let shown = await read()
    for (const end = Date.now() + 5000; due && shown !== due && Date.now() < end; shown = await read()) {
      await wait(200)
    }
    return shown
  }
}

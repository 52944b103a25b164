import { randomUUID } from 'node:crypto'
import { test as base, type APIRequestContext, type BrowserContext, type Page } from '@playwright/test'
import type { Bill } from '../../practice-server/types'
import type { Fault, LoggedRequest } from '../../practice-server/world'

/** Selects requests; "*" in the path matches any text. */
export type Match = Pick<Fault, 'verb' | 'path' | 'm' | 'times'>

/** Controls a practice server with data of its own for one test. */
export class Practice {
  private constructor(
    private readonly request: APIRequestContext,
    private readonly baseURL: string,
  ) {}

  static async open(context: BrowserContext): Promise<Practice> {
    const url = base.info().project.use.baseURL ?? ''
    await context.addCookies([{ name: 'practice-world', value: randomUUID(), url }])
    return new Practice(context.request, url)
  }

  /** Returns the address to type on the sign-in screen for either kind of server. */
  address(server: 'j4' | 'cld'): string {
    const { host } = new URL(this.baseURL)
    return server === 'cld' ? `${host}/vovad` : host
  }

  /** Refuses the next matching request with this error record. */
  refuse(match: Match, error: Pick<Fault, 'errorCode' | 'message'> = {}) {
    return this.control('refuse', { ...match, ...error })
  }

  /** Refuses the readings of a bill that follow the next request to change it. */
  async refuseAfterwards(page: Page, path: string, times: number): Promise<void> {
    let isNext = true
    await page.route(`**${path}**`, async (route) => {
      if (isNext && route.request().method() !== 'GET') {
        isNext = false
        await this.refuse({ verb: 'GET', path, times })
      }
      await route.continue()
    })
  }

  /** Delays the response to the next matching request. */
  delay(match: Match, ms: number) {
    return this.control('delay', { ...match, ms })
  }

  /** Breaks the next matching request, which then has no effect. */
  break(match: Match, how: Fault['how'] = 'connection') {
    return this.control('break', { ...match, how })
  }

  /** Returns the requests received so far, oldest first. */
  requests(match: Omit<Match, 'times'> = {}): Promise<LoggedRequest[]> {
    return this.control('requests', match)
  }

  /** Changes system parameters and single rights or switches, such as "breakBill.check". */
  settings(settings: { systemParams?: Record<string, unknown>; rights?: Record<string, boolean> }) {
    return this.control('settings', settings)
  }

  /** Changes the newest bill of a family, as a colleague or the scale station would. */
  change(change: { resource: string; bill?: object; line?: object }) {
    return this.control('change', change)
  }

  /** Returns a family's stored bills, oldest first, and the number of all pictures. */
  held(resource: string): Promise<{ bills: Bill[]; pictures: number }> {
    return this.control('held', { resource })
  }

  /** Signs an account in on another device, and returns its sign-in token. */
  async signInElsewhere(username: string): Promise<string> {
    const data = { username, password: '123456', deviceId: 'another device', forceLogin: true }
    const response = await this.request.post('/mbapi/login/', { data })
    return (await response.json()).data.accounts[0].loginFlag
  }

  reset() {
    return this.control('reset', {})
  }

  private async control<Answer>(name: string, data: object): Promise<Answer> {
    const response = await this.request.post(`/practice/${name}`, { data })
    const { result, data: answer, message } = await response.json()
    if (!result) throw new Error(message)
    return answer
  }
}

export const test = base.extend<{ practice: Practice }>({
  /** Makes each action wait until closing popups have left the screen, as users do. */
  page: async ({ page }, use) => {
    const leaving = page.locator('.van-popup[class*="-leave-active"]').first()
    await page.addLocatorHandler(leaving, () => Promise.resolve())
    await use(page)
  },
  practice: [
    async ({ context }, use) => {
      const practice = await Practice.open(context)
      await use(practice)
      await practice.reset()
    },
    { auto: true },
  ],
})

export { expect } from '@playwright/test'

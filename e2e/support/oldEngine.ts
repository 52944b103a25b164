import { spawn, type ChildProcess } from 'node:child_process'
import { chmodSync, existsSync, mkdtempSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { brotliDecompressSync } from 'node:zlib'
import type { BrowserContext } from '@playwright/test'
import WebSocket from 'ws'
import { timeZone } from '../../practice-server/clock'

interface Answer {
  id?: number
  method?: string
  params?: { exceptionDetails?: Details; type?: string; args?: { value?: unknown; description?: string }[] }
  result?: object
  error?: { message: string }
}

interface Details {
  text: string
  exception?: { description?: string }
}

interface Target {
  type: string
  webSocketDebuggerUrl: string
}

interface Place {
  x: number
  y: number
}

/** The package only contains a browser for this platform. */
export const runsHere = process.platform === 'linux' && process.arch === 'x64'

/** Unpacks the browser into its package's folder, once for all runs. */
function unpack(): string {
  const packed = join(
    dirname(createRequire(import.meta.url).resolve('chrome-aws-lambda')),
    '../bin/chromium.br',
  )
  const program = join(dirname(packed), 'chromium')
  if (!existsSync(program)) {
    const half = `${program}.${process.pid}`
    writeFileSync(half, brotliDecompressSync(readFileSync(packed)))
    chmodSync(half, 0o755)
    renameSync(half, program)
  }
  return program
}

/**
 * A page in Chromium 66, the web view of the oldest handhelds. Playwright needs a newer protocol, so this
 * driver offers the few functions that the test needs, under Playwright's names.
 */
export class OldPage {
  /** Uncaught errors in the page, and those that it logs: actions log their faults. */
  readonly errors: string[] = []
  private readonly waiting = new Map<number, (answer: Answer) => void>()
  private sent = 0

  private constructor(
    private readonly browser: ChildProcess,
    private readonly profile: string,
    private readonly socket: WebSocket,
    private readonly baseURL: string,
  ) {
    socket.on('message', (data) => {
      const answer = JSON.parse(String(data)) as Answer
      if (answer.id !== undefined) this.waiting.get(answer.id)?.(answer)
      const thrown = answer.method === 'Runtime.exceptionThrown' && answer.params?.exceptionDetails
      if (thrown) this.errors.push(thrown.exception?.description ?? thrown.text)
      if (answer.method === 'Runtime.consoleAPICalled' && answer.params?.type === 'error') {
        this.errors.push((answer.params.args ?? []).map((arg) => arg.value ?? arg.description).join(' '))
      }
    })
  }

  /** Opens an empty page with another browser's cookies, by which the practice server tells tests apart. */
  static async launch(baseURL: string, context: BrowserContext): Promise<OldPage> {
    const profile = mkdtempSync(join(tmpdir(), 'old-engine-'))
    const browser = spawn(
      unpack(),
      [
        ...['--headless', '--no-sandbox', '--disable-gpu', '--disable-dev-shm-usage', '--hide-scrollbars'],
        ...['--remote-debugging-port=0', `--user-data-dir=${profile}`, 'about:blank'],
      ],
      { stdio: ['ignore', 'ignore', 'pipe'], env: { ...process.env, TZ: timeZone } },
    )
    // If the test times out, the browser is closed at the end of the run.
    process.once('exit', () => browser.kill('SIGKILL'))
    const port = await new Promise<string>((resolve, reject) => {
      let output = ''
      browser.stderr.on('data', (data) => {
        output += data
        const found = /DevTools listening on ws:\/\/[^:]+:(\d+)/.exec(output)
        if (found?.[1]) resolve(found[1])
      })
      browser.on('exit', () => reject(new Error(`The old engine did not start:\n${output}`)))
    })
    let opened: Target | undefined
    // The browser answers before its page has opened.
    while (!opened) {
      const targets: Target[] = await (await fetch(`http://127.0.0.1:${port}/json/list`)).json()
      opened = targets.find(({ type }) => type === 'page')
    }
    const socket = new WebSocket(opened.webSocketDebuggerUrl, { perMessageDeflate: false })
    await new Promise((resolve, reject) => socket.on('open', resolve).on('error', reject))

    const page = new OldPage(browser, profile, socket, baseURL)
    await page.send('Runtime.enable')
    await page.send('Page.enable')
    await page.send('Emulation.setDeviceMetricsOverride', {
      ...{ width: 375, height: 667, deviceScaleFactor: 1, mobile: true },
    })
    await page.send('Emulation.setTouchEmulationEnabled', { enabled: true })
    for (const { name, value } of await context.cookies()) {
      await page.send('Network.setCookie', { name, value, url: baseURL })
    }
    return page
  }

  async goto(path: string): Promise<void> {
    await this.send('Page.navigate', { url: new URL(path, this.baseURL).href })
  }

  /** Runs a function in the page. It can't use variables from outside. */
  async evaluate<Result, Args extends unknown[]>(
    run: (...args: Args) => Result,
    ...args: Args
  ): Promise<Awaited<Result>> {
    const { result, exceptionDetails } = await this.send<{
      result: { value: Awaited<Result> }
      exceptionDetails?: Details
    }>('Runtime.evaluate', {
      expression: `(${run})(...${JSON.stringify(args)})`,
      ...{ returnByValue: true, awaitPromise: true },
    })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value
  }

  /** Taps the topmost element with this text, label or placeholder, as soon as it appears. */
  async tap(text: string): Promise<void> {
    const { x, y } = await this.find(text)
    const touchPoints = [{ x, y }]
    await this.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
    await this.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }

  /** Replaces a field's content, and leaves the field. */
  async fill(field: string, value: string): Promise<void> {
    await this.tap(field)
    await this.evaluate(() => document.execCommand('selectAll'))
    for (const text of value) await this.send('Input.dispatchKeyEvent', { type: 'char', text })
    await this.evaluate(() => (document.activeElement as HTMLElement).blur())
  }

  /** Waits until the text is on top and has stopped moving. */
  async find(text: string): Promise<Place> {
    let last: Place | undefined
    for (const end = Date.now() + 20_000; Date.now() < end;) {
      const place = await this.evaluate(findText, text)
      if (place && place.x === last?.x && place.y === last.y) return place
      last = place
      await new Promise((resolve) => setTimeout(resolve, 50))
    }
    throw new Error(`Not on the screen: ${text}\n${this.errors.join('\n')}`)
  }

  async screenshot(path: string): Promise<void> {
    const { data } = await this.send<{ data: string }>('Page.captureScreenshot')
    writeFileSync(path, data, 'base64')
  }

  async close(): Promise<void> {
    this.socket.close()
    const ended = new Promise((resolve) => this.browser.once('exit', resolve))
    this.browser.kill('SIGKILL')
    await ended
    rmSync(this.profile, { recursive: true, force: true, maxRetries: 5 })
  }

  private send<Result extends object>(method: string, params: object = {}): Promise<Result> {
    const id = ++this.sent
    return new Promise((resolve, reject) => {
      this.waiting.set(id, ({ result, error }) => {
        this.waiting.delete(id)
        if (error) reject(new Error(`${method}: ${error.message}`))
        else resolve(result as Result)
      })
      this.socket.send(JSON.stringify({ id, method, params }))
    })
  }
}

/** Returns the middle of the innermost tappable element with the text. Runs in the page. */
function findText(text: string): Place | undefined {
  const all = [...document.querySelectorAll<HTMLElement>('body *')].reverse()
  for (const element of all) {
    const { value, placeholder } = element as Partial<HTMLInputElement>
    const own = [...element.childNodes].filter((node) => node.nodeType === Node.TEXT_NODE)
    const texts = [element.textContent, own.map((node) => node.textContent).join('')]
    const names = [...texts, element.getAttribute('aria-label'), value, placeholder]
    if (!names.some((name) => name && name.trim() === text)) continue
    const { left, top, width, height } = element.getBoundingClientRect()
    const place = { x: left + width / 2, y: top + height / 2 }
    const hit = document.elementFromPoint(place.x, place.y)
    // While the app is busy, taps hit only the page itself.
    const isBusy = hit === null || hit === document.body || hit === document.documentElement
    if (!isBusy && (element.contains(hit) || hit.contains(element))) return place
    // The element may be scrolled out of view; the next attempt will find it.
    if (left >= 0 && left + width <= innerWidth) element.scrollIntoView({ block: 'center' })
  }
  return undefined
}

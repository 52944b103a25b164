import type { Locator, Page } from '@playwright/test'
import type { App } from 'vue'
import type {} from '../../src/device/shell/played'
import { expect } from './practice'

export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** Returns the services that the running app installs for templates. */
export const services = (page: Page) =>
  page.evaluateHandle(() => {
    const { __vue_app__: app } = document.querySelector('#app') as unknown as { __vue_app__: App }
    return app.config.globalProperties
  })

/**
 * Opens a screen through the app's router, as the home screen does. A typed address would be missing from the
 * router's history.
 */
export async function openScreen(page: Page, path: string): Promise<void> {
  const app = await services(page)
  await app.evaluate(({ $router }, to) => void $router.push(to), `/${path}`)
}

export const lineOf = (page: Page, goods: string) => page.locator('.line-cell', { hasText: goods })
export const amountOf = (page: Page, goods: string) => lineOf(page, goods).locator('input').first()

/** Scrolls until a line is drawn; lines far from the view aren't. */
export async function scrollTo(line: Locator): Promise<void> {
  const { mouse } = line.page()
  await expect(async () => {
    await mouse.move(180, 400)
    await mouse.wheel(0, 600)
    await expect(line).toBeInViewport({ timeout: 100 })
  }).toPass()
}

/** A row of a header card, a filter page or a line editor. */
export const rowOf = (page: Page, label: string) =>
  page.locator('.van-cell', { has: page.getByText(label, { exact: true }) })

export async function answer(page: Page, question: string | RegExp, choice = '确认'): Promise<void> {
  await expect(page.getByText(question)).toBeVisible()
  await button(page, choice).last().click()
}

/** Closes an alert, and waits until it is gone: it could be mistaken for the next one. */
export async function closeAlert(page: Page, message: string | RegExp): Promise<void> {
  await answer(page, message)
  await expect(page.locator('.van-dialog')).toBeHidden()
}

/**
 * Chooses an entry of a lookup. Only searches the lookup, because the screen below may show the same text.
 */
export const pick = (page: Page, entry: string) =>
  page.locator('.paged-rows').getByText(entry, { exact: true }).click()

/** Opens the goods picker for two warehouses. */
export async function openPair(page: Page, out: string, into: string): Promise<void> {
  await button(page, '添加品项').click()
  await button(page, '添加发货仓库').click()
  await pick(page, out)
  await button(page, '添加收货仓库').click()
  await pick(page, into)
  await expect(page.locator('.picker-row').first()).toBeVisible()
}

export async function pickAmount(page: Page, name: string, digits: string): Promise<void> {
  await page.locator('.picker-row', { hasText: name }).first().click()
  for (const digit of digits) await button(page, digit).last().click()
}

export async function confirmPicked(page: Page): Promise<void> {
  await button(page, '确定').last().click()
  await expect(page.locator('.picker-row').first()).toBeHidden()
}

/** Presses a button, also in the menu "更多"; returns false if it is in neither place. */
export async function pressIfOffered(
  page: Page,
  name: string,
  within: Page | Locator = page,
): Promise<boolean> {
  const wanted = within.getByRole('button', { name, exact: true }).last()
  const more = within.locator('.bill-btn').getByRole('button', { name: '更多', exact: true })
  if (await wanted.isVisible()) {
    await wanted.click()
    return true
  }
  if (!(await more.isVisible())) return false
  await more.click()
  const rows = page.locator('.van-action-sheet__item')
  const message = page.locator('.van-dialog')
  await rows.or(message).filter({ visible: true }).first().waitFor()
  // A family's own "更多" first says what others have changed.
  if (await message.isVisible()) return true
  const row = rows.filter({ hasText: new RegExp(`^${name}$`) }).last()
  const isOffered = await row.isVisible()
  await (isOffered ? row : page.locator('.van-action-sheet__cancel').last()).click()
  return isOffered
}

/** Presses a button of a bill as soon as it appears. */
export const press = (page: Page, name: string) =>
  expect.poll(() => pressIfOffered(page, name), `the button "${name}"`).toBe(true)

/** Presses a button of a bill, and confirms its question. */
export async function act(page: Page, name: string, question: string): Promise<void> {
  await press(page, name)
  await answer(page, question)
}

/** Scans a code. The pause afterwards separates two codes; people take longer to aim. */
export async function scan(page: Page, code: string): Promise<void> {
  await page.evaluate((read) => window.playedDevices.scanCode(read), code)
  await page.waitForTimeout(350)
}

/** Types a number and leaves the field. A tap elsewhere would be used up by ending the edit. */
export async function type(field: Locator, value: string): Promise<void> {
  await field.fill(value)
  await field.blur()
}

/** Puts goods on the scale and records their weight. Needs the page's clock to be installed. */
export async function putOnScale(page: Page, goods: string, kilograms: number): Promise<void> {
  await lineOf(page, goods).getByRole('button', { name: '称重' }).click()
  await page.locator('.van-switch').click()
  await button(page, '搜索').last().click()
  await page.clock.fastForward(5000)
  await page.getByText('电子秤:BR-PLAYED').click()
  await button(page, '确认').click()
  await button(page, '关闭').click()
  await page.evaluate((weight) => window.playedDevices.scale.put(weight), kilograms)
  await expect(page.locator('.van-circle')).toHaveText(`${kilograms}Kg`)
  await button(page, '累加').click()
}

/** Weighs goods, and saves the weight to the line. */
export async function weigh(page: Page, goods: string, kilograms: number): Promise<void> {
  await putOnScale(page, goods, kilograms)
  await button(page, '保存').last().click()
}

/** Swipes a line of the topmost popup to the left, and presses the delete button behind it. */
export async function swipeAway(page: Page, goods: string): Promise<void> {
  const line = lineOf(page, goods).last()
  // Waits until nothing covers the line, and scrolls it into view.
  await line.click({ trial: true })
  const box = await line.boundingBox()
  if (!box) throw new Error(`no line of ${goods}`)
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...at: number[]) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: at.map((x) => ({ x: box.x + x, y: box.y + 20 })),
    })
  await touch('touchStart', 300)
  for (const x of [250, 200, 150, 100]) await touch('touchMove', x)
  await touch('touchEnd')
  const remove = page.locator('.van-swipe-cell', { has: line }).last().locator('.delete')
  // A click would scroll the button into view even if the swipe had no effect.
  await expect(remove).toBeInViewport({ ratio: 0.9 })
  await remove.click()
}

/** Lets the server process the next such request, but loses the response. */
export async function loseAnswer(page: Page, verb: string, path: RegExp): Promise<void> {
  let isDone = false
  await page.route(path, async (route) => {
    if (isDone || route.request().method() !== verb) return route.fallback()
    isDone = true
    await route.fetch()
    await route.abort()
  })
}

import { expect, test, type Page } from '@playwright/test'
import type {} from '../src/device/shell/played'

const put = (page: Page, kilograms: number) =>
  page.evaluate((load) => window.playedDevices.scale.put(load), kilograms)

test('weighs a line on a Bluetooth scale', async ({ page }) => {
  await page.clock.install()
  await page.goto('/src/gallery/?section=Weighing')
  await page.getByText('称重', { exact: true }).click()
  const tool = (name: string) => page.getByRole('button', { name, exact: true })
  const dial = page.locator('.van-circle')
  const entries = page.locator('.row:not(.head)')

  await page.locator('.van-switch').click()
  await page.getByRole('button', { name: '搜索' }).click()
  await page.clock.fastForward(5000)
  await page.getByText('电子秤:BR-PLAYED').click()
  await tool('确认').click()
  await expect(page.getByText('已连接')).toBeVisible()
  await page.getByRole('button', { name: '关闭' }).click()

  const unit = await dial.getByText('Kg').boundingBox()

  // A crate, then goods in it.
  await put(page, 0.4)
  await expect(dial).toHaveText('0.4Kg')
  await tool('去皮').click()
  await expect(dial).toHaveText('0Kg')
  await put(page, 2.9)
  await expect(dial).toHaveText('2.5Kg')
  await expect(page.locator('dl')).toHaveText('皮重0.4Kg毛重2.9Kg')

  expect(await dial.getByText('Kg').boundingBox()).toEqual(unit)

  await tool('锁定').click()
  await put(page, 1.4)
  await page.waitForTimeout(700)
  await expect(dial).toHaveText('2.5Kg')
  await tool('累加').click()
  await expect(dial).toHaveText('1Kg')
  // A second tap within 700 ms counts as an accident.
  await page.waitForTimeout(700)
  await tool('累加').click()
  await put(page, 250.9)
  await expect(dial).toHaveText('250.5Kg')
  await page.waitForTimeout(700)
  await tool('累加').click()
  await expect(entries).toHaveText([/第1次\s*2.5\s*0.4/, /第2次\s*1\s*0.4/, /第3次\s*250.5\s*0.4/])

  await page.evaluate(() => window.playedDevices.scale.breakLink())
  await expect(dial).toHaveText('0Kg')
  await expect(page.locator('.van-switch--on')).toHaveCount(0)

  await tool('编辑').click()
  await entries.nth(1).locator('.lo-icon').first().click()
  await page.locator('.van-dialog', { hasText: '修改净重' }).locator('input').fill('1.25')
  await tool('确认').click()
  // No more than 200 can be typed, but a weight that is only looked at stays.
  await entries.nth(2).locator('.lo-icon').first().click()
  await page.locator('.van-dialog', { hasText: '修改净重' }).locator('input').click()
  await tool('确认').click()
  await page.getByRole('button', { name: '保存' }).last().click()
  await expect(page.locator('output')).toHaveText('254.25')
})

test("goes on if the scale doesn't answer", async ({ page }) => {
  await page.clock.install()
  await page.goto('/src/gallery/?section=Weighing')
  await page.getByText('称重', { exact: true }).click()
  await page.locator('.van-switch').click()
  const search = () => page.getByRole('button', { name: '搜索' }).click()
  const isSearching = page.getByText('搜索中...')

  await page.evaluate(() => {
    const { bluetooth } = window.deviceShell
    if (bluetooth) bluetooth.stopScan = () => new Promise(() => {})
  })
  await search()
  await expect(isSearching).toBeVisible()
  await page.clock.runFor(20_000)
  await expect(page.getByText('停止搜索失败!')).toBeVisible()
  await page.clock.runFor(2000)

  await page.evaluate(() => {
    const { bluetooth } = window.deviceShell
    if (!bluetooth) return
    bluetooth.stopScan = async () => {}
    bluetooth.connect = () => {}
  })
  await search()
  await page.clock.runFor(5000)
  const scale = page.locator('.van-cell', { hasText: '电子秤:BR-PLAYED' })
  await scale.click()
  await page.getByRole('button', { name: '确认' }).click()
  await page.clock.runFor(25_000)
  await expect(scale.locator('.van-loading')).toBeVisible()
  await page.clock.runFor(5000)
  await expect(page.getByText('断开连接!')).toBeVisible()
  await expect(scale.locator('.van-loading')).toBeHidden()
})

test("goes on to another scale once, although the one in use doesn't disconnect", async ({ page }) => {
  await page.clock.install()
  await page.goto('/src/gallery/?section=Weighing')
  await page.getByText('称重', { exact: true }).click()
  await page.evaluate(() => {
    const { bluetooth } = window.deviceShell
    if (!bluetooth) return
    const { connect } = bluetooth
    bluetooth.startScan = async (_services, onDevice) =>
      ['BR-1', 'BR-2'].forEach((name) => onDevice({ id: name, name }))
    bluetooth.connect = (id, onConnect, onLost) => {
      document.title += ` ${id}`
      connect('played-scale', (scale) => onConnect({ ...scale, id }), onLost)
    }
    bluetooth.stopNotification = bluetooth.disconnect = () => new Promise(() => {})
  })
  await page.locator('.van-switch').click()
  await page.getByRole('button', { name: '搜索' }).click()
  await page.clock.runFor(5000)
  await page.evaluate(() => (document.title = ''))
  const scale = (name: string) => page.locator('.van-cell', { hasText: name })
  const choose = async (name: string) => {
    await scale(name).click()
    await page.getByRole('button', { name: '确认' }).click()
  }
  await choose('BR-1')
  await expect(scale('BR-1')).toContainText('已连接')
  await choose('BR-2')
  await expect(scale('BR-2').locator('.van-loading')).toBeVisible()
  await scale('BR-2').click()
  await page.clock.runFor(7000)
  await expect(scale('BR-2')).toContainText('已连接')
  await expect(page).toHaveTitle('BR-1 BR-2')
})

import type { Page } from '@playwright/test'
import type { App, ComponentCustomProperties } from 'vue'
import { expect, test } from './support/practice'
import { signIn } from './support/signIn'

declare global {
  interface Window {
    services: ComponentCustomProperties
  }
}

const menu = (page: Page) => page.getByText('系统设置')
const question = (page: Page) => page.locator('.van-dialog')
const preview = (page: Page) => page.locator('.van-image-preview')
const paySheet = (page: Page) => page.getByText('立即付款')

/** Opens the preview and the pay sheet by script: no control of the home screen does. */
const openOverAll = (page: Page) =>
  page.evaluate(() => {
    const { $qyImagePreview, $qyPay } = window.services
    void $qyImagePreview(['icon.svg'])
    void $qyPay({ money: 12.5, payer: '城南店', payee: '配送中心', payTypes: ['weixinPay'] })
  })

test.beforeEach(async ({ page, practice }) => {
  // Uses a cloud server, because an on-premises one would sign in again silently if the back key led to the
  // sign-in screen.
  await signIn(page, practice, { server: 'cld' })
  await page.evaluate(() => {
    const root = document.querySelector('#app') as unknown as { __vue_app__: App }
    window.services = root.__vue_app__.config.globalProperties
  })
  await page.getByRole('button', { name: '我的' }).click()
  await expect(menu(page)).toBeVisible()
})

test('closes what was opened last, and goes back no further than home', async ({ page }) => {
  await page.getByText('退出登录').first().click()
  await expect(question(page)).toBeVisible()

  await page.goBack()
  await expect(question(page)).toBeHidden()
  await expect(menu(page)).toBeVisible()
  await page.goBack()
  await expect(menu(page)).toBeHidden()
  await expect(page).toHaveURL(/#\/main\/home$/)
  await page.goBack()
  await expect(page).toHaveURL(/#\/main\/home$/)
  await expect(page.getByText('单据类型')).toBeVisible()
})

test('closes the pay sheet first, then the pictures, then a popup', async ({ page }) => {
  await openOverAll(page)
  await expect(paySheet(page)).toBeVisible()
  await expect(preview(page)).toBeVisible()

  for (const shown of [[preview, menu], [menu], []]) {
    await page.goBack()
    for (const overlay of [paySheet, preview, menu]) {
      await expect(overlay(page)).toBeVisible({ visible: shown.includes(overlay) })
    }
    await expect(page).toHaveURL(/#\/main\/home$/)
  }
})

test('always allows the way to the sign-in screen, and leaves nothing open over it', async ({
  page,
  practice,
}) => {
  await openOverAll(page)
  await expect(preview(page)).toBeVisible()
  await practice.refuse({ path: '/rdcs' }, { errorCode: '402' })
  await page.evaluate(() => void window.services.$qyApi('common.getRdcListData').then(() => {}))
  await question(page).getByRole('button').click()
  await expect(page).toHaveURL(/#\/login$/)
  for (const overlay of [paySheet, preview, menu]) await expect(overlay(page)).toBeHidden()
})

// After an expired sign-in, a list waits for its user, but the settings don't.
for (const path of ['/stockInBill4cld', '/systemSetting']) {
  test(`closes a message on the sign-in screen that opened over ${path}`, async ({ page, practice }) => {
    await page.goBack()
    await expect(menu(page)).toBeHidden()
    await page.evaluate((to) => void window.services.$router.push(to), path)
    await expect(page).toHaveURL(`/#${path}`)
    await practice.refuse({ path: '/rdcs' }, { errorCode: '402' })
    await page.evaluate(() => void window.services.$qyApi('common.getRdcListData').then(() => {}))
    await question(page).getByRole('button').click()
    await page.getByPlaceholder('请输入密码').fill('wrong')
    await page.getByRole('button', { name: '登录' }).click()
    await expect(question(page)).toContainText('账号或密码错误')

    await page.goBack()
    await expect(question(page)).toBeHidden()
    await expect(page).toHaveURL(/#\/login$/)
  })
}

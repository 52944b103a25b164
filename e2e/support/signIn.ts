import { expect, type Page } from '@playwright/test'
import { silentToken } from '../../practice-server/data/people'
import type { Practice } from './practice'

export interface SignIn {
  /** On-premises or cloud server. */
  server?: 'j4' | 'cld'
  account?: string
}

export async function enterPassword(page: Page) {
  await page.getByPlaceholder('请输入密码').fill('123456')
  await page.getByRole('button', { name: '登录' }).click()
}

/** Types address, account and password, as on a new phone. */
export async function submitSignIn(
  page: Page,
  practice: Practice,
  { server = 'j4', account = 'store' }: SignIn = {},
) {
  await page.goto('/')
  await page.getByPlaceholder('请输入网址').fill(practice.address(server))
  await page.getByPlaceholder('请输入账号').fill(account)
  await enterPassword(page)
}

/**
 * Starts the app on a phone where the account was signed in recently, so that the
 * server signs it in silently.
 */
async function startAgain(page: Page, practice: Practice, account = 'store') {
  const kept = {
    firstStartFlag: true,
    netAddressX: practice.address('j4'),
    urserNameX: account,
    loginerUuid: `qyVal=${silentToken(account)}&qyTimeStamp=${Date.now()}`,
  }
  await page.addInitScript((entries) => {
    if (localStorage.length === 0) Object.assign(localStorage, entries)
  }, kept)
  await page.goto('/')
}

/** Signs in, and waits until the home screen has loaded its modules. */
export async function signIn(page: Page, practice: Practice, options: SignIn = {}) {
  if (options.server === 'cld') await submitSignIn(page, practice, options)
  else await startAgain(page, practice, options.account)
  await expect(page.getByText('单据类型')).toBeVisible()
}

import { expect, type Page } from '@playwright/test'
import type { Practice } from './practice'

export interface SignIn {
  /** On-premises or cloud server. */
  server?: 'j4' | 'cld'
  account?: string
}

export async function submitSignIn(
  page: Page,
  practice: Practice,
  { server = 'j4', account = 'store' }: SignIn = {},
) {
  await page.goto('/')
  await page.getByPlaceholder('请输入网址').fill(practice.address(server))
  await page.getByPlaceholder('请输入账号').fill(account)
  await page.getByPlaceholder('请输入密码').fill('123456')
  await page.getByRole('button', { name: '登录' }).click()
}

/** Signs in and waits until the home screen has its modules. */
export async function signIn(page: Page, practice: Practice, options?: SignIn) {
  await submitSignIn(page, practice, options)
  await expect(page.getByText('单据类型')).toBeVisible()
}

/*
 * Checks who gets into the app, how, and what is left behind when a user leaves. Most tests
 * prepare the practice server first, with a refusal, a delay or a sign-in elsewhere, then act on
 * the page and look at the address, the visible buttons and the recorded `/login` requests. The
 * number and the content of those requests tell a silent sign-in from one by hand, which the page
 * alone wouldn't show. Where the shell itself matters, its script is replaced before the page is
 * opened.
 */
import { answer, button, closeAlert } from './support/bill'
import { openNotification } from './support/notifications'
import { expect, test } from './support/practice'
import { enterPassword, signIn, submitSignIn } from './support/signIn'

// Registers one test for each kind of server, so that a failure names the server in its title.
for (const server of ['j4', 'cld'] as const) {
  test(`signs in on a ${server} server`, async ({ page, practice }) => {
    await submitSignIn(page, practice, { server })
    await expect(page).toHaveURL(/#\/main\/home$/)
    const [login] = await practice.requests({ path: '/login' })
    expect(login).toMatchObject({ server, body: { username: 'store' } })
  })
}

test('asks before it ends the sign-in on another device', async ({ page, practice }) => {
  await practice.signInElsewhere('store')
  await submitSignIn(page, practice)
  await expect(page.getByText('当前账号在其他设备登录，是否继续登录？')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page).toHaveURL(/#\/main\/home$/)
})

test('signs in again if another device ends the sign-in at once', async ({ page, practice }) => {
  // Here the sign-in itself succeeds, and the first request for permissions is refused with 403.
  // The fields keep their content after the alert, so pressing the button is enough to try again.
  await practice.refuse({ path: '/function' }, { errorCode: '403' })
  await submitSignIn(page, practice)
  await closeAlert(page, '您的账号已在其他设备上登陆')
  await button(page, '登录').click()
  await expect(page).toHaveURL(/#\/main\/home$/)
})

test("refuses an account that can't be signed in on a second device", async ({ page, practice }) => {
  // The setup is the same as for `store` above, but this account gets no choice: confirming the
  // message leads back to the sign-in screen.
  await practice.signInElsewhere('kiosk')
  await submitSignIn(page, practice, { account: 'kiosk' })
  await expect(page.getByText('登录失败，该账号在其他设备已登录！')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page).toHaveURL(/#\/login$/)
})

test('signs in silently after a restart, until the user signs out', async ({ page, practice }) => {
  await submitSignIn(page, practice)
  await expect(page).toHaveURL(/#\/main\/home$/)
  // Leaving for a blank page drops everything the app holds in memory. What it knows after the
  // next `goto` has to come from storage, as after a real restart.
  await page.goto('about:blank')
  await page.goto('/')
  await expect(page).toHaveURL(/#\/main\/home$/)
  const logins = await practice.requests({ path: '/login' })
  // Only the silent sign-in sends a `uuid`, so the pair reads: first by hand, then silent.
  expect(logins.map(({ body }) => Object.keys(body as object).includes('uuid'))).toEqual([false, true])

  const signOut = async () => {
    await page.getByText('退出登录').first().click()
    await page.getByRole('button', { name: '确认' }).click()
  }
  // The first attempt to sign out is refused and must leave the user signed in. The refusal is
  // then used up, and the second attempt goes through from the same screen.
  await practice.refuse({ path: '/logout' }, { message: '退出失败' })
  await page.getByRole('button', { name: '我的' }).click()
  await signOut()
  await expect(page.getByText('退出失败')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page).toHaveURL(/#\/main\/home$/)
  await signOut()
  await expect(page).toHaveURL(/#\/login$/)
  await page.reload()
  await expect(page.getByPlaceholder('请输入账号')).toHaveValue('store')
  await expect(page.getByPlaceholder('请输入密码')).toHaveValue('')

  // Collects the stored values whose keys start with `login` or `auto`, and cuts each at its first
  // `&`: `a=1&b=2` would become `a=1`. Comparing sets leaves the number of keys open, but a value
  // that still had text between `qyVal=` and the `&` would fail.
  const kept = await page.evaluate(() =>
    Object.entries(localStorage)
      .filter(([key]) => /^(login|auto)/.test(key))
      .map(([, value]) => value.replace(/&.*/, '')),
  )
  expect(new Set(kept)).toEqual(new Set(['', 'qyVal=']))
  // Still the two sign-ins from before: the reload after signing out has not caused a third.
  expect(await practice.requests({ path: '/login' })).toHaveLength(2)
})

test('opens nothing of a user who has signed out', async ({ page, practice }) => {
  await signIn(page, practice)
  await page.getByRole('button', { name: '采购入库单', exact: true }).click()
  await expect(page.locator('article').first()).toBeVisible()
  // An unknown route leads a signed-in user to the home screen.
  await page.goto('/#/no-such-screen')
  await expect(page).toHaveURL(/#\/main\/home$/)

  // Permissions requested before the sign-out arrive after another user has signed in.
  await practice.delay({ path: '/function', times: 1 }, 4000)
  // Changing tabs makes the app ask for permissions. This request takes the delay, and its answer
  // is still on the way while the user signs out.
  await page.getByText('报表', { exact: true }).click()
  await page.getByText('主页', { exact: true }).click()
  await page.getByRole('button', { name: '我的' }).click()
  // The server says that another device has taken the account over: that must not start a silent sign-in.
  await practice.refuse({ path: '/logout' }, { errorCode: '403' })
  await page.getByText('退出登录').first().click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page).toHaveURL(/#\/login$/)
  // The history still holds the list and the home screen. Going back must not show either of them.
  for (let step = 0; step < 3; step++) {
    await page.goBack()
    await expect(page).toHaveURL(/#\/login$/)
  }
  expect(await practice.requests({ path: '/login' })).toHaveLength(1)

  await submitSignIn(page, practice, { account: 'trainee' })
  // Waits as long as the delay lasts, so that the late permissions of the first user have arrived
  // before the buttons are checked.
  await page.waitForTimeout(4000)
  await page.getByText('报表', { exact: true }).click()
  await page.getByText('主页', { exact: true }).click()
  // This button has to be checked first. `toBeHidden` also passes for an element that doesn't
  // exist, so on an empty screen the next line would prove nothing.
  await expect(page.getByRole('button', { name: '采购入库单', exact: true })).toBeVisible()
  await expect(page.getByRole('button', { name: '报损单', exact: true })).toBeHidden()
})

test('lets nobody past the password field, not even by notifications', async ({ page, practice }) => {
  await signIn(page, practice, { server: 'cld' })
  // The same restart as in the silent case above, but on a `cld` server it ends at the sign-in
  // screen. Notifications with and without a bill, and the address of the home screen, must not
  // lead past it.
  await page.goto('about:blank')
  await page.goto('/')
  await expect(button(page, '登录')).toBeVisible()
  await openNotification(page, { billType: 'stockInBill', billId: '1' })
  await openNotification(page, {})
  await page.goto('/#/main/home')
  await expect(page).toHaveURL(/#\/login$/)
  await expect(page.getByText('单据类型')).toBeHidden()
})

test('opens the sign-in screen when the sign-in has expired', async ({ page, practice }) => {
  await signIn(page, practice)
  // Code 402 stands for an expired sign-in and has a message of its own, unlike the 403 for
  // another device.
  await practice.refuse({ path: '/function' }, { errorCode: '402' })
  await page.getByText('报表', { exact: true }).click()
  await expect(page.getByText('登录超时，请重新登录！')).toBeVisible()
  // Without this refusal, the silent sign-in would follow at once.
  await practice.refuse({ path: '/login' })
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page).toHaveURL(/#\/login$/)
  await expect(page.getByRole('button', { name: '登录' })).toBeVisible()
})

test('shows the edition and the version that the shell reports', async ({ page }) => {
  // This text runs in the browser in place of the shell's script, so it can't use variables of the
  // test. It adds `app` to `window.deviceShell` on `load` and only then sends `deviceready`, so
  // that a listener for the event finds `app` in place.
  const body = `addEventListener('load', () => {
    const app = { packageName: async () => 'com.kestrow.northmillEdi', versionNumber: async () => '2.3.4' }
    Object.assign(window.deviceShell, { app })
    document.dispatchEvent(new Event('deviceready'))
  })`
  await page.route('**/shell.js', (route) => route.fulfill({ contentType: 'text/javascript', body }))
  await page.goto('/')
  await expect(page.getByRole('heading', { name: '北岸优家' })).toBeVisible()
  await expect(page.getByText('version:2.3.4')).toBeVisible()
})

test.describe('on an iPhone', () => {
  test.use({
    userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148',
  })

  test('waits at the very first start until the network may be used', async ({ page }) => {
    await page.goto('/')
    await expect(page.getByText('网络似乎有问题')).toBeVisible()
    await expect(page.getByPlaceholder('请输入账号')).toBeHidden()
    await page.getByRole('button', { name: '再试一次' }).click()
    await expect(page.getByPlaceholder('请输入账号')).toBeVisible()
  })

  test('can sign in although the browser refuses all access to its storage', async ({ page, practice }) => {
    // The init script runs before the scripts of the page. The getter throws as soon as
    // `localStorage` is touched, so even a check whether it exists fails unless it is caught.
    await page.addInitScript(() => {
      const get = () => {
        throw new DOMException('refused', 'SecurityError')
      }
      Object.defineProperty(window, 'localStorage', { get })
    })
    await page.goto('/')
    await button(page, '再试一次').click()
    await page.getByPlaceholder('请输入网址').fill(practice.address('j4'))
    await page.getByPlaceholder('请输入账号').fill('store')
    await enterPassword(page)
    await expect(page).toHaveURL(/#\/main\/home$/)
  })
})

test('hides the screens of one user from the next', async ({ page, practice }) => {
  await signIn(page, practice, { server: 'cld' })
  // A locator is looked up anew at each use, so the same constant later finds the button of the
  // second user.
  const list = button(page, '中心采购入库单')
  await list.click()
  await page.locator('article').first().click()
  await expect(page.getByText(/^明细：\d/)).toBeVisible()
  await page.goto('/#/main/home')
  await button(page, '我的').click()
  await page.getByText('退出登录').first().click()
  await button(page, '确认').click()
  await expect(page).toHaveURL(/#\/login$/)

  await page.getByPlaceholder('请输入账号').fill('trainee')
  await enterPassword(page)
  await expect(list).toBeVisible()
  // The first user's requests are already in this record. It serves as the baseline: going back
  // four times must not add a request for his list.
  const before = await practice.requests({ path: '/stockInBill' })
  for (let step = 0; step < 4; step++) {
    await page.goBack()
    await expect(page).toHaveURL(/#\/main\/home$/)
    await expect(list).toBeVisible()
  }
  expect(await practice.requests({ path: '/stockInBill' })).toHaveLength(before.length)
})

test("gives nobody the permissions of the previous user, even if his own can't be loaded", async ({
  page,
  practice,
}) => {
  await signIn(page, practice)
  // Reads the permissions straight from storage. After the sign-out each entry must be an empty
  // object, so that the next user starts with nothing even if loading fails.
  const rights = () =>
    page.evaluate(() => ['billAuth', 'billSysAuth', 'reportFormAuth'].map((key) => localStorage.getItem(key)))
  await button(page, '我的').click()
  await page.getByText('退出登录').first().click()
  await button(page, '确认').click()
  await expect(page).toHaveURL(/#\/login$/)
  expect(await rights()).toEqual(['{}', '{}', '{}'])

  await practice.refuse({ path: '/function' }, { message: '权限读取失败' })
  await page.getByPlaceholder('请输入账号').fill('trainee')
  await enterPassword(page)
  await answer(page, '权限读取失败')
  await page.goto('/#/main/home')
  await expect(page).toHaveURL(/#\/login$/)
  // The refusal is used up, so the same account now gets its own permissions: the first button
  // shows, the second doesn't.
  await button(page, '登录').click()
  await expect(button(page, '采购入库单')).toBeVisible()
  await expect(button(page, '报损单')).toBeHidden()
})

test('starts and signs in by hand without a secure store', async ({ page, practice }) => {
  // This secure store never answers a read and throws on a write or a removal. The start must not
  // wait for the read, and the sign-in must survive the error.
  const body = `addEventListener('load', () => {
    const write = () => { throw new Error('locked') }
    window.deviceShell.secureStore = { read: () => new Promise(() => {}), write, remove: write }
    document.dispatchEvent(new Event('deviceready'))
  })`
  await page.route('**/shell.js', (route) => route.fulfill({ contentType: 'text/javascript', body }))
  await submitSignIn(page, practice)
  await expect(button(page, '报损单')).toBeVisible()
})

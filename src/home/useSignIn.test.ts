import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { transportFailure } from '@/core/pure/envelope'
import { keepPasswordsIn } from '@/core/state/credentials'
import { store } from '@/core/state/store'
import { showAlert, showConfirm } from '@/ui/messages'
import { useSignIn } from './useSignIn'

const { send, push, jpushSetAlias, jpushCleanAlias } = vi.hoisted(() => ({
  send: vi.fn<(name: string, data?: object) => Promise<object>>(),
  push: vi.fn(),
  jpushSetAlias: vi.fn(() => Promise.reject(new Error('no push service'))),
  jpushCleanAlias: vi.fn(() => Promise.reject(new Error('no push service'))),
}))
vi.mock('@/server', () => ({
  handleApiError: vi.fn(),
  callApi: (name: string, { data }: { data?: object }) => send(name, data),
}))
vi.mock('@/core/router', () => ({
  router: { push, currentRoute: { value: { path: '/login' } } },
}))
vi.mock('@/device/bridge', () => ({
  $qyNative: {
    device: { getUuid: () => 'A' },
    jpushSetAlias,
    jpushCleanAlias,
  },
}))
vi.mock('@/device/push', () => ({ openHeldNotification: vi.fn() }))
vi.mock('@/ui/messages', async (original) => ({
  ...(await original<object>()),
  showAlert: vi.fn(),
  showConfirm: vi.fn(),
}))
vi.mock('./syncAuth', () => ({ forgetOthersAuth: vi.fn(), syncAuth: vi.fn(async () => ({})) }))

const accounts = [{ id: 'u1', loginFlag: 'token', uuid: 'silent' }]

function fill(fields: Partial<ReturnType<typeof useSignIn>['form']> = {}) {
  const screen = useSignIn()
  Object.assign(screen.form, { netAddress: 'server', urserName: 'store', password: '1', ...fields })
  return screen
}

beforeEach(() => {
  localStorage.clear()
  store.$reset()
  vi.clearAllMocks()
  send.mockResolvedValue({ accounts })
})

it("sends nothing while a field is empty, and doesn't trim spaces", async () => {
  const { form, errorMessage, loginHanle } = useSignIn()
  await loginHanle()
  expect(errorMessage).toEqual({ netAddress: '请输入网址', urserName: '请输入账号', password: '请输入密码' })
  expect(send).not.toHaveBeenCalled()

  Object.assign(form, { netAddress: ' ', urserName: ' ', password: ' ' })
  await loginHanle()
  expect(send).toHaveBeenCalledWith('common.login', { username: ' ', password: ' ', deviceId: 'A' })
})

it('remembers who signed in, and keeps the password out of the storage', async () => {
  await fill({ password: 'secret' }).loginHanle()
  expect(store.loginer).toMatchObject({ loginerId: 'u1', loginFlag: 'token', loginerPassword: 'secret' })
  expect(localStorage.getItem('netAddressX')).toBe('server')
  expect(JSON.stringify(localStorage)).not.toContain('secret')
  expect(jpushSetAlias).toHaveBeenCalledWith('u1')
  expect(push).toHaveBeenCalledWith('/main/home')

  // On a shared phone, the administrator must not get the previous user's notifications.
  await fill({ urserName: 'admin' }).loginHanle()
  expect(jpushSetAlias).toHaveBeenCalledOnce()
  expect(jpushCleanAlias).toHaveBeenCalledOnce()
})

it('stores nothing if the response has no account, and tells the user', async () => {
  send.mockResolvedValue({ accounts: [] })
  const before = JSON.stringify(localStorage)
  await fill().loginHanle()
  expect(showAlert).toHaveBeenCalledOnce()
  expect(store.loginer.loginerPassword).toBe('')
  expect(JSON.stringify(localStorage)).toBe(before)
  expect(push).not.toHaveBeenCalled()
})

it('ends the sign-in on another device only for the account for which the user agreed', async () => {
  const { form, loginHanle } = fill()
  const forced = () => send.mock.calls.map(([, data]) => 'forceLogin' in (data ?? {}))
  send.mockResolvedValueOnce({ alreadyLoggedIn: true }).mockRejectedValue({ message: 'refused' })
  await expect(loginHanle()).rejects.toMatchObject({ message: 'refused' })
  expect(forced()).toEqual([false, true])
  expect(showConfirm).toHaveBeenCalledOnce()

  // The forced request failed, so the next one is forced too, unless it is for another account.
  await loginHanle().catch(() => {})
  form.urserName = 'center'
  await nextTick()
  await loginHanle().catch(() => {})
  expect(forced()).toEqual([false, true, true, false])
})

it('signs in once, however often the enter key is pressed, and can retry after a refusal', async () => {
  const { loginHanle } = fill()
  send.mockRejectedValueOnce({ message: 'refused' })
  await loginHanle().catch(() => {})
  // The third press comes while the home screen loads.
  push.mockImplementationOnce(loginHanle)
  await Promise.all([loginHanle(), loginHanle()])
  expect(send).toHaveBeenCalledTimes(2)
  expect(push).toHaveBeenCalledOnce()
})

/** Simulates a phone on which somebody has signed in before. */
function startAgain(netAddressX: string) {
  store.SET_STATE_LOCAL({ netAddressX, urserNameX: 'store' })
  store.SET_LOGINER({ loginFlag: 'old', loginerUuid: 'silent', loginerPassword: 'kept' })
  return useSignIn()
}

it('signs in silently on an on-premises server that knows the device', async () => {
  await fill().silentLogin()
  await startAgain('vovad.example').silentLogin()
  expect(send).not.toHaveBeenCalled()

  await startAgain('server').silentLogin()
  expect(push).toHaveBeenCalledWith('/main/home')
  expect(store.loginer).toMatchObject({ loginFlag: 'token', loginerPassword: 'kept' })
})

it('accepts the typed password while the device is still reading the saved one', async () => {
  const screen = startAgain('server')
  store.loginer.loginerPassword = ''
  let tell = (_password: string) => {}
  keepPasswordsIn({ read: () => new Promise((resolve) => (tell = resolve)), save: vi.fn() })
  const silent = screen.silentLogin()
  screen.form.password = '1'
  await screen.loginHanle()
  tell('kept')
  await silent
  expect(push).toHaveBeenCalledOnce()
  expect(store.loginer.loginerPassword).toBe('1')
})

it.each([
  ['a cloud server', 'vovad.example', async () => ({})],
  ['an answer without an account', 'server', async () => ({ alreadyLoggedIn: true })],
  ['a refusal', 'server', () => Promise.reject({ errorCode: '403' })],
])('leaves no sign-in of the last user valid after %s', async (_, address, answer) => {
  send.mockImplementation(answer)
  await startAgain(address)
    .silentLogin()
    .catch(() => {})
  expect(store.loginer.loginFlag).toBe('')
  expect(localStorage.getItem('loginFlag')).toBe('')
  expect(push).not.toHaveBeenCalled()
  expect(showAlert).not.toHaveBeenCalled()
})

it('signs in silently once there is a network, unless the user has changed the form', async () => {
  vi.useFakeTimers()
  send.mockRejectedValue(transportFailure())
  const { form, silentLogin, loginHanle } = startAgain('server')
  await silentLogin().catch(() => {})
  await vi.advanceTimersByTimeAsync(3000)
  form.password = '1'
  await loginHanle().catch(() => {})
  expect(send).toHaveBeenCalledTimes(3)
  send.mockResolvedValue({ accounts })
  await vi.advanceTimersByTimeAsync(3000)
  expect(push).toHaveBeenCalledOnce()

  send.mockRejectedValue(transportFailure())
  const other = startAgain('server')
  await other.silentLogin().catch(() => {})
  other.form.urserName = 'center'
  send.mockClear()
  await vi.advanceTimersByTimeAsync(9000)
  expect(send).not.toHaveBeenCalled()
  vi.useRealTimers()
})

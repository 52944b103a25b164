import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { keepPasswordsIn } from '@/core/state/credentials'
import { store } from '@/core/state/store'
import { showAlert, showConfirm } from '@/ui/messages'
import { useSignIn } from './useSignIn'

const { send, push, jpushSetAlias } = vi.hoisted(() => ({
  send: vi.fn<(name: string, data?: object) => Promise<object>>(),
  push: vi.fn(),
  jpushSetAlias: vi.fn(() => Promise.reject(new Error('no push service'))),
}))
vi.mock('@/server', () => ({
  handleApiError: vi.fn(),
  $qyApi:
    (name: string) =>
    ({ data }: { data?: object }) =>
      send(name, data),
}))
vi.mock('@/core/router', () => ({
  isCalledAway: () => false,
  router: { push, currentRoute: { value: { path: '/login' } } },
}))
vi.mock('@/device/bridge', () => ({
  $qyNative: {
    device: { getUuid: () => 'A' },
    jpushSetAlias,
    jpushCleanAlias: () => Promise.reject(new Error('no push service')),
  },
}))
vi.mock('@/ui/messages', () => ({ showAlert: vi.fn(), showConfirm: vi.fn() }))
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

it('sends nothing while a field is empty, and takes blanks as typed', async () => {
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

  await fill({ urserName: 'admin' }).loginHanle()
  expect(jpushSetAlias).toHaveBeenCalledOnce()
})

it('writes nothing of an answer without an account, and says so', async () => {
  send.mockResolvedValue({ accounts: [] })
  const before = JSON.stringify(localStorage)
  await fill().loginHanle()
  expect(showAlert).toHaveBeenCalledOnce()
  expect(store.loginer.loginerPassword).toBe('')
  expect(JSON.stringify(localStorage)).toBe(before)
  expect(push).not.toHaveBeenCalled()
})

it('ends the sign-in on another device only for the account that the user agreed to', async () => {
  const { form, loginHanle } = fill()
  const forced = () => send.mock.calls.map(([, data]) => 'forceLogin' in (data ?? {}))
  send.mockResolvedValueOnce({ alreadyLoggedIn: true }).mockRejectedValue({ message: 'refused' })
  await expect(loginHanle()).rejects.toMatchObject({ message: 'refused' })
  expect(forced()).toEqual([false, true])
  expect(showConfirm).toHaveBeenCalledOnce()

  // The forced request failed. The next one is forced too, unless it is for someone else.
  await loginHanle().catch(() => {})
  form.urserName = 'center'
  await nextTick()
  await loginHanle().catch(() => {})
  expect(forced()).toEqual([false, true, true, false])
})

it('signs in once, however often the enter key is pressed, and again after a refusal', async () => {
  const { loginHanle } = fill()
  send.mockRejectedValueOnce({ message: 'refused' })
  await loginHanle().catch(() => {})
  await Promise.all([loginHanle(), loginHanle()])
  expect(send).toHaveBeenCalledTimes(2)
  expect(push).toHaveBeenCalledOnce()
})

it('signs in silently on an on-premises server that knows the device', async () => {
  const silentLogin = (netAddress: string) => fill({ netAddress }).silentLogin()
  await silentLogin('server')
  expect(send).not.toHaveBeenCalled()

  store.SET_STATE_LOCAL({ netAddressX: 'vovad.example' })
  store.SET_LOGINER({ loginerUuid: 'silent', loginerPassword: 'kept' })
  await silentLogin('vovad.example')
  expect(send).not.toHaveBeenCalled()

  store.SET_STATE_LOCAL({ netAddressX: 'server' })
  await silentLogin('server')
  expect(push).toHaveBeenCalledWith('/main/home')
  expect(store.loginer.loginerPassword).toBe('kept')

  // Whoever signs in by hand doesn't wait for the device, whose answer comes too late then.
  store.loginer.loginerPassword = ''
  let tell = (_password: string) => {}
  keepPasswordsIn({ read: () => new Promise((resolve) => (tell = resolve)), save: vi.fn() })
  const screen = fill()
  const silent = screen.silentLogin()
  await screen.loginHanle()
  tell('kept')
  await silent
  expect(push).toHaveBeenCalledTimes(2)
  expect(store.loginer.loginerPassword).toBe('1')

  send.mockRejectedValue({ errorCode: '403' })
  void silentLogin('server')
  await new Promise((resolve) => setTimeout(resolve))
  send.mockResolvedValue({ alreadyLoggedIn: true })
  await silentLogin('server')
  expect(push).toHaveBeenCalledTimes(2)
  expect(showAlert).not.toHaveBeenCalled()
})

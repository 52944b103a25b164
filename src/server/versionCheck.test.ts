import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import * as messages from '@/ui/messages'
import { $qyVerCheck } from './versionCheck'

const { answer, isIOS } = vi.hoisted(() => ({ answer: vi.fn(), isIOS: vi.fn(() => false) }))
vi.mock('./api', () => ({ callApi: answer }))
vi.mock('@/core/pure/platform', async (original) => ({ ...(await original<object>()), isIOS }))
vi.mock('@/ui/messages', async (original) => ({
  ...(await original<object>()),
  isAsking: vi.fn(() => false),
  showConfirm: vi.fn(),
  showForGood: vi.fn(),
}))

const offer = (jqzVersion: string, rest: object = {}) =>
  answer.mockResolvedValue({
    systemParams: [{ jqzVersion, jqzAndroidUrl: 'android', jqzIOSUrl: 'ios', ...rest }],
  })

const upToDate = vi.fn()

async function check(): Promise<void> {
  void messages.runAction(() => $qyVerCheck().then(upToDate))
  await new Promise((resolve) => setTimeout(resolve))
}

beforeEach(() => {
  store.$reset()
  isIOS.mockReturnValue(false)
  upToDate.mockClear()
  vi.mocked(messages.showConfirm).mockReset().mockResolvedValue()
  vi.mocked(messages.showForGood).mockReset()
  vi.spyOn($qyNative, 'openInBrowser').mockImplementation(() => {})
})

it('resolves only when the app is up to date', async () => {
  offer('1.0.0')
  await check()
  expect(upToDate).toHaveBeenCalledOnce()
  offer('1.0')
  await check()
  expect(upToDate).toHaveBeenCalledOnce()
  expect(store.hasNewVersion).toBe(true)
})

it.each([
  ['', {}],
  ['无', {}],
  ['2.0.0', { jqzAndroidUrl: null }],
])('takes the version "%s" with %o for none, also when it is forced', async (version, rest) => {
  offer(version, { updateForceFlag: true, ...rest })
  await check()
  expect(upToDate).toHaveBeenCalledOnce()
  expect(messages.showForGood).not.toHaveBeenCalled()
  expect(store.hasNewVersion).toBe(false)
})

it('locks out an Android device until a forced update is installed', async () => {
  offer('2.0.0', { updateForceFlag: '1' })
  await check()
  const [text, onTap] = vi.mocked(messages.showForGood).mock.calls[0] ?? []
  expect(text).toBe('发现强制更新版本,请下载安装!')
  onTap?.()
  expect($qyNative.openInBrowser).toHaveBeenCalledWith('android', '_system')
})

it('lets the user decline an update whose force flag is the text "0"', async () => {
  offer('2.0.0', { updateForceFlag: '0' })
  await check()
  expect(messages.showForGood).not.toHaveBeenCalled()
  expect(messages.showConfirm).toHaveBeenCalledOnce()
})

it('only offers a forced update to an iPhone', async () => {
  isIOS.mockReturnValue(true)
  offer('2.0.0', { updateForceFlag: '1' })
  await check()
  expect($qyNative.openInBrowser).toHaveBeenCalledWith('ios', '_system')
})

it('asks once per run of the app, and again if another dialog replaced the question', async () => {
  vi.mocked(messages.showConfirm).mockRejectedValue(new messages.Stopped())
  vi.mocked(messages.isAsking).mockReturnValueOnce(true)
  offer('2.0.0')
  for (let entry = 0; entry < 3; entry++) await check()
  expect(messages.showConfirm).toHaveBeenCalledTimes(2)
  expect(upToDate).not.toHaveBeenCalled()
})

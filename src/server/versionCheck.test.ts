import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import * as messages from '@/ui/messages'
import { $qyVerCheck } from './versionCheck'

const { answer, isIOS } = vi.hoisted(() => ({ answer: vi.fn(), isIOS: vi.fn(() => false) }))
vi.mock('./api', () => ({ $qyApi: answer }))
vi.mock('@/core/pure/platform', async (original) => ({ ...(await original<object>()), isIOS }))
vi.mock('@/ui/messages', async (original) => ({
  ...(await original<object>()),
  isAsking: vi.fn(() => false),
  showConfirm: vi.fn(),
  showForGood: vi.fn(),
}))

const offer = (jqzVersion: string, updateForceFlag?: boolean) =>
  answer.mockResolvedValue({
    systemParams: [{ jqzVersion, updateForceFlag, jqzAndroidUrl: 'android', jqzIOSUrl: 'ios' }],
  })

const upToDate = vi.fn()

async function check(): Promise<void> {
  void $qyVerCheck().then(upToDate)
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

it('completes only when the app is up to date', async () => {
  offer('1.0.0')
  await check()
  expect(upToDate).toHaveBeenCalledOnce()
  offer('1.0')
  await check()
  expect(upToDate).toHaveBeenCalledOnce()
  expect(store.hasNewVersion).toBe(true)
  // No version was ever published.
  offer('')
  await check()
  expect(upToDate).toHaveBeenCalledTimes(2)
})

it('locks out an Android device until a forced update is installed', async () => {
  offer('2.0.0', true)
  await check()
  const [text, onTap] = vi.mocked(messages.showForGood).mock.calls[0] ?? []
  expect(text).toBe('发现强制更新版本,请下载安装!')
  onTap?.()
  expect($qyNative.openInBrowser).toHaveBeenCalledWith('android', '_system')
})

it('only offers a forced update to an iPhone', async () => {
  isIOS.mockReturnValue(true)
  offer('2.0.0', true)
  await check()
  expect($qyNative.openInBrowser).toHaveBeenCalledWith('ios', '_system')
})

it('asks once in a run of the app, and again where another dialog has taken its place', async () => {
  vi.mocked(messages.showConfirm).mockRejectedValue(new messages.Declined())
  vi.mocked(messages.isAsking).mockReturnValueOnce(true)
  offer('2.0.0')
  for (let entry = 0; entry < 3; entry++) await check()
  expect(messages.showConfirm).toHaveBeenCalledTimes(2)
  expect(upToDate).not.toHaveBeenCalled()
})

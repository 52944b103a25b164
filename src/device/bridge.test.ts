import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { $qyToast } from '@/ui/messages'
import { $qyNative } from './bridge'
import { shell } from './shell'

const { secureStore } = shell

beforeEach(() => {
  vi.spyOn($qyToast, 'fail').mockResolvedValue()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => {
  for (const facility of Object.keys(shell)) delete shell[facility as 'app']
  shell.secureStore = secureStore
})

/** How a call has ended: its value, its failure, or never. */
async function outcome(call: Promise<unknown>): Promise<unknown> {
  const later = new Promise((resolve) => setTimeout(resolve, 5, 'never'))
  return Promise.race([call.catch((error: unknown) => ({ error })), later])
}

const shownFailures = () => vi.mocked($qyToast.fail).mock.calls.map(([text]) => text)

it.each<[operation: string, call: () => unknown, result: unknown, toasts: string[]]>([
  ['getPackageName', () => $qyNative.getPackageName(), 'com.kestrow.lumaEdi', []],
  ['getVersionNumber', () => $qyNative.getVersionNumber(), '1.0.0', []],
  ['getUuid', () => $qyNative.device.getUuid(), 'default-device-uuid-1', []],
  ['isNetworkEnabled', () => $qyNative.isNetworkEnabled(), true, []],
  ['barcodeScan', () => $qyNative.barcodeScan(), 'never', ['无法使用扫码功能']],
  ['isEnabled', () => $qyNative.ble.isEnabled(), 'never', ['蓝牙未开启!']],
  ['startScan', () => $qyNative.ble.startScan([], () => {}), undefined, ['搜索失败!']],
  ['stopScan', () => $qyNative.ble.stopScan(), { error: '停止搜索失败!' }, ['停止搜索失败!']],
  ['disconnect', () => $qyNative.ble.disconnect('id'), undefined, []],
  [
    'startNotification',
    () => $qyNative.ble.startNotification('', '', '', () => {}),
    undefined,
    ['监听设备失败!'],
  ],
  ['getPictureByCamera', () => $qyNative.camera.getPictureByCamera(), 'never', ['获取图片失败']],
  ['sunmiprint', () => $qyNative.sunmiprint('foodResidue', {}), 'never', ['当前设备不支持打印']],
  [
    'fileTransfer',
    () => $qyNative.fileTransfer({ fileFullPath: '', postUrl: '' }),
    { error: { message: '网络异常' } },
    [],
  ],
  ['jpushSetAlias', () => $qyNative.jpushSetAlias('7'), '7', []],
  ['stopRecord', () => $qyNative.media.stopRecord(), { error: new Error('Nothing was recorded') }, []],
])('goes on without a shell: %s', async (_operation, call, result, toasts) => {
  expect(await outcome(Promise.resolve(call()))).toEqual(result)
  expect(shownFailures()).toEqual(toasts)
})

it.each([
  ['1.2.10', '1.2.9', '1'],
  ['1.2.10', '1.10.0', '0'],
  ['1.2.9', '1.2.9', '0'],
  ['2.x.0', '2.0.0', '0'],
  ['1.3', '2.0.0', '1'],
])('compares the offered version %s with %s', async (offered, own, answer) => {
  shell.app = { packageName: vi.fn(), name: vi.fn(), versionNumber: async () => own }
  expect(await $qyNative.checkVersion(offered)).toBe(answer)
})

it.each<[name: string, scan: () => Promise<string>, result: string, toasts: string[]]>([
  ['a code', async () => '6901', '6901', []],
  ['a closed scanner', async () => '', 'never', ['未扫描到任何数据']],
  ['a broken scanner', () => Promise.reject('broken'), 'never', ['二维码扫码失败']],
])('scans with the camera: %s', async (_name, scan, result, toasts) => {
  shell.barcodeScanner = { scan }
  expect(await outcome($qyNative.barcodeScan())).toBe(result)
  expect(shownFailures()).toEqual(toasts)
})

it('shows nothing when the user takes no picture', async () => {
  shell.camera = { getPicture: () => Promise.reject('No Image Selected') }
  expect(await outcome($qyNative.camera.getPictureByLibrary())).toBe('never')
  expect(shownFailures()).toEqual([])
})

it.each([
  ['{"result":true,"data":{"id":5}}', { id: 5 }],
  [
    '{"result":false,"data":{"errorCode":"1","message":"太大"}}',
    { error: { errorCode: '1', message: '太大' } },
  ],
  ['<html>', { error: { message: '网络异常' } }],
  ['{}', { error: { message: '网络异常' } }],
])('uploads a file and reads the answer %s', async (text, result) => {
  const send = vi.fn(async () => text)
  shell.uploader = { send }
  const upload = { fileFullPath: 'file:///a/b/note.mp3', postUrl: 'http://x.com/a?t=1&n=盘点 1' }
  expect(await outcome($qyNative.fileTransfer(upload))).toEqual(result)
  expect(send).toHaveBeenCalledWith(
    expect.objectContaining({ fileName: 'note.mp3', postUrl: 'http://x.com/a?t=1&n=%E7%9B%98%E7%82%B9%201' }),
  )
})

it('gives the address of a finished recording, and fails when the recorder does', async () => {
  shell.files = { addressOf: async (name, place) => `${place}/${name}` }
  shell.recorder = { start: () => ({ stop() {}, finished: Promise.resolve() }) }
  $qyNative.media.startRecord({ fileName: 'a.mp3' })
  expect(await $qyNative.media.stopRecord()).toBe('external/a.mp3')
  $qyNative.media.startRecord({ fileName: 'a.mp3', getFullPath: false })
  expect(await $qyNative.media.stopRecord()).toBe('a.mp3')

  shell.recorder = { start: () => ({ stop() {}, finished: Promise.reject('no microphone') }) }
  $qyNative.media.startRecord({ fileName: 'b.mp3' })
  await expect($qyNative.media.stopRecord()).rejects.toBe('no microphone')
})

it('prints a label, with a missing value as its caption alone', async () => {
  const print = vi.fn(async () => {})
  shell.printer = { print }
  await $qyNative.sunmiprint('foodResidue', { id: 'LY1', barmsg: '17' })
  expect(print).toHaveBeenCalledWith(
    expect.objectContaining({ id: '留样编号:LY1', barmsg: '17', itemChef: '厨师:' }),
  )
})

it('keeps the password in the secure store, and starts without it when the store fails', async () => {
  $qyNative.passwords.save('secret')
  expect(await $qyNative.passwords.read()).toBe('secret')
  $qyNative.passwords.save('')
  expect(await $qyNative.passwords.read()).toBe('')
  shell.secureStore = { ...secureStore, read: () => Promise.reject('locked') }
  expect(await $qyNative.passwords.read()).toBe('')
})

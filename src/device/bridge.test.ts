import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { $qyLoading, $qyToast, Stopped } from '@/ui/messages'
import { $qyNative } from './bridge'
import { shell, type Shell } from './shell'

const { secureStore } = shell

beforeEach(() => {
  vi.spyOn($qyToast, 'fail').mockResolvedValue()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(window, 'open').mockReturnValue(null)
})
afterEach(() => {
  for (const facility of Object.keys(shell)) delete shell[facility as 'app']
  shell.secureStore = secureStore
  vi.useRealTimers()
})

/** Returns a call's result or error, "stopped", or "never" if it hasn't settled in time. */
async function outcome(call: Promise<unknown>, within = 5): Promise<unknown> {
  const later = new Promise((resolve) => setTimeout(resolve, within, 'never'))
  const failed = (error: unknown) => (error instanceof Stopped ? 'stopped' : { error })
  return Promise.race([call.catch(failed), later])
}

const shownFailures = () => vi.mocked($qyToast.fail).mock.calls.map(([text]) => text)

it.each<[operation: string, call: () => unknown, result: unknown, toasts: string[]]>([
  ['getPackageName', () => $qyNative.getPackageName(), 'com.kestrow.lumaEdi', []],
  ['getVersionNumber', () => $qyNative.getVersionNumber(), '1.0.0', []],
  ['getUuid', () => $qyNative.device.getUuid(), 'default-device-uuid-1', []],
  ['isNetworkEnabled', () => $qyNative.isNetworkEnabled(), true, []],
  ['barcodeScan', () => $qyNative.barcodeScan(), 'stopped', ['无法使用扫码功能']],
  ['isEnabled', () => $qyNative.ble.isEnabled(), 'stopped', ['蓝牙未开启!']],
  ['startScan', () => $qyNative.ble.startScan([], () => {}), undefined, ['搜索失败!']],
  ['stopScan', () => $qyNative.ble.stopScan(), { error: '停止搜索失败!' }, ['停止搜索失败!']],
  ['disconnect', () => $qyNative.ble.disconnect('id'), undefined, []],
  [
    'startNotification',
    () => $qyNative.ble.startNotification('', '', '', () => {}),
    undefined,
    ['监听设备失败!'],
  ],
  ['getPictureByCamera', () => $qyNative.camera.getPictureByCamera(), 'stopped', ['获取图片失败']],
  ['sunmiprint', () => $qyNative.sunmiprint('foodResidue', {}), 'stopped', ['当前设备不支持打印']],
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

/** Turns a facility's answer into a fault. */
type Answer = <Value>(value: Value) => Promise<Value>

const faults: Record<string, Answer> = {
  throws: () => {
    throw 'broken'
  },
  fails: () => Promise.reject('broken'),
  isSilent: () => new Promise(() => {}),
  isLate: (value) => new Promise((resolve) => setTimeout(resolve, 10_000, value)),
}

const facilities = (answer: Answer): Shell => ({
  app: {
    packageName: () => answer('com.example'),
    versionNumber: () => answer('2.0.0'),
    name: () => answer('name'),
  },
  barcodeScanner: { scan: () => answer('6901') },
  bluetooth: {
    isEnabled: () => answer(undefined),
    startScan: () => answer(undefined),
    stopScan: () => answer(undefined),
    connect: (id, onConnect, onLost) => void answer({ id, characteristics: [] }).then(onConnect, onLost),
    disconnect: () => answer(undefined),
    startNotification: () => answer(undefined),
    stopNotification: () => answer(undefined),
    write: () => answer(undefined),
  },
  browser: { open: () => void answer(undefined).catch(() => {}) },
  camera: { getPicture: () => answer('jpeg') },
  files: { addressOf: () => answer('a.mp3') },
  printer: { print: () => answer(undefined) },
  push: {
    start: () => {},
    registrationId: () => answer('id'),
    setBadge: () => void answer(undefined).catch(() => {}),
    setTags: (_sequence, tags) => answer(tags),
    cleanTags: () => answer(undefined),
    setAlias: (_sequence, alias) => answer(alias),
    deleteAlias: () => answer(undefined),
  },
  recorder: { start: () => ({ stop() {}, finished: answer(undefined) }) },
  secureStore: {
    read: () => answer('secret'),
    write: () => answer(undefined),
    remove: () => answer(undefined),
  },
  uploader: { send: () => answer('{"result":true,"data":5}') },
})

const { ble, camera, media, passwords } = $qyNative
const connect = () =>
  new Promise((resolve) =>
    ble.connect(
      'id',
      () => resolve('connected'),
      () => resolve('lost'),
    ),
  )
const write = () =>
  new Promise((resolve) =>
    ble.write(
      '',
      '',
      '',
      new ArrayBuffer(4),
      () => resolve('done'),
      () => resolve('failed'),
    ),
  )
const record = () => {
  media.startRecord({ fileName: 'a.mp3', getFullPath: false })
  return media.stopRecord()
}
const upload = () => $qyNative.fileTransfer({ fileFullPath: 'a.mp3', postUrl: '' })
const noNetwork = { error: { message: '网络异常' } }
const error = expect.objectContaining({ error: expect.anything() })

/**
 * Each expected result is followed by the toasts that the user sees. `silent` is left out where a facility
 * that never answers has the same result as one that fails.
 */
it.each<[operation: string, call: () => unknown, late: unknown, failed: unknown[], silent?: unknown[]]>([
  ['getPackageName', $qyNative.getPackageName, 'com.example', ['com.kestrow.lumaEdi']],
  ['getVersionNumber', $qyNative.getVersionNumber, '2.0.0', ['1.0.0']],
  ['getAppName', $qyNative.getAppName, 'name', ['云仓行']],
  ['barcodeScan', $qyNative.barcodeScan, '6901', ['stopped', '二维码扫码失败'], ['never']],
  ['isEnabled', ble.isEnabled, undefined, ['stopped', '蓝牙未开启!'], ['never']],
  ['startScan', () => ble.startScan([], () => {}), undefined, [undefined, '搜索失败!'], [undefined]],
  ['stopScan', ble.stopScan, undefined, [{ error: '停止搜索失败!' }, '停止搜索失败!']],
  ['connect', connect, 'connected', ['lost', '断开连接!']],
  ['disconnect', () => ble.disconnect(''), undefined, [undefined]],
  [
    'startNotification',
    () => ble.startNotification('', '', '', () => {}),
    undefined,
    [undefined, '监听设备失败!'],
    [undefined],
  ],
  ['stopNotification', () => ble.stopNotification('', '', ''), undefined, [undefined]],
  ['write', write, 'done', ['failed']],
  ['getPicture', camera.getPictureByCamera, 'jpeg', ['stopped', '获取图片失败'], ['never']],
  ['getFileFullPath', () => $qyNative.getFileFullPath(''), 'a.mp3', [error]],
  ['fileTransfer', upload, 5, [noNetwork]],
  ['openInBrowser', () => $qyNative.openInBrowser('http://x.com'), undefined, [undefined]],
  ['sunmiprint', () => $qyNative.sunmiprint('foodResidue', {}), undefined, ['stopped', '打印失败!']],
  ['jpushSetAlias', () => $qyNative.jpushSetAlias('7'), '7', [error], ['never']],
  ['jpushCleanAlias', $qyNative.jpushCleanAlias, undefined, [error], ['never']],
  ['jpushSetBadge', () => $qyNative.jpushSetBadge(1), undefined, [undefined]],
  ['record', record, 'a.mp3', [error]],
  ['read the password', passwords.read, 'secret', [''], ['never']],
  ['save the password', () => passwords.save('secret'), undefined, [undefined], ['never']],
])('outlasts a device that lets it down: %s', async (_operation, call, late, failed, silent = failed) => {
  vi.useFakeTimers()
  const outcomes: Record<string, unknown> = {}
  for (const [fault, answer] of Object.entries(faults)) {
    vi.mocked($qyToast.fail).mockClear()
    Object.assign(shell, facilities(answer))
    const ended = outcome(Promise.resolve(call()), 61_000)
    await vi.advanceTimersByTimeAsync(61_000)
    outcomes[fault] = [await ended, ...shownFailures()]
  }
  expect(outcomes).toEqual({ throws: failed, fails: failed, isSilent: silent, isLate: [late] })
  expect($qyLoading.isShown()).toBe(false)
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
  ['a closed scanner', async () => '', 'stopped', ['未扫描到任何数据']],
  ['a broken scanner', () => Promise.reject('broken'), 'stopped', ['二维码扫码失败']],
])('scans with the camera: %s', async (_name, scan, result, toasts) => {
  shell.barcodeScanner = { scan }
  expect(await outcome($qyNative.barcodeScan())).toBe(result)
  expect(shownFailures()).toEqual(toasts)
})

it('shows nothing when the user takes no picture', async () => {
  shell.camera = { getPicture: () => Promise.reject('No Image Selected') }
  expect(await outcome($qyNative.camera.getPictureByLibrary())).toBe('stopped')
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

it('returns the address of a finished recording, and fails when the recorder does', async () => {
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

it('prints a label, with only the caption for a missing value', async () => {
  const print = vi.fn(async () => {})
  shell.printer = { print }
  await $qyNative.sunmiprint('foodResidue', { id: 'LY1', barmsg: '17' })
  expect(print).toHaveBeenCalledWith(
    expect.objectContaining({ id: '留样编号:LY1', barmsg: '17', itemChef: '厨师:' }),
  )
})

it('keeps the password in the secure store, and starts without one when the store fails', async () => {
  $qyNative.passwords.save('secret')
  expect(await $qyNative.passwords.read()).toBe('secret')
  $qyNative.passwords.save('')
  expect(await $qyNative.passwords.read()).toBe('')
  const locked = () => {
    throw new Error('locked')
  }
  shell.secureStore = { read: () => Promise.reject('locked'), write: locked, remove: locked }
  expect(await $qyNative.passwords.read()).toBe('')
  await expect(Promise.all(['secret', ''].map($qyNative.passwords.save))).resolves.toBeDefined()
})

import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { $qyLoading, $qyToast, Stopped } from '@/ui/messages'
import { WeighingDevice } from './scale'
import { shell, type Bluetooth, type Peripheral } from './shell'

const peripheral = (id: string, ...properties: string[]): Peripheral => ({
  id,
  name: `BR-${id}`,
  characteristics: properties.map((property) => ({
    service: 'weight',
    characteristic: property.toLowerCase(),
    properties: [property],
  })),
})

type Link = { id: string; connect: (peripheral: Peripheral) => void; lose: (reason: unknown) => void }

let links: Link[]
let bluetooth: Bluetooth
let scale: WeighingDevice
const onBreak = vi.fn()

beforeEach(() => {
  links = []
  bluetooth = {
    isEnabled: vi.fn(async () => {}),
    startScan: vi.fn(async () => {}),
    stopScan: vi.fn(async () => {}),
    connect: (id, connect, lose) => links.push({ id, connect, lose }),
    disconnect: vi.fn(async () => {}),
    startNotification: vi.fn(async () => {}),
    stopNotification: vi.fn(async () => {}),
    write: vi.fn(async () => {}),
  }
  shell.bluetooth = bluetooth
  scale = new WeighingDevice()
  onBreak.mockClear()
  vi.spyOn($qyToast, 'fail').mockResolvedValue()
  vi.spyOn(console, 'debug').mockImplementation(() => {})
})
afterEach(() => vi.useRealTimers())

/** Starts a connection and returns the link, on which the test plays the scale's part. */
async function connect(id: string, onConnect: () => void = () => {}): Promise<Link> {
  await scale.connectionDevice(id, onConnect, onBreak)
  return links.at(-1) as Link
}

it('passes on readings and takes commands while connected', async () => {
  const onConnect = vi.fn()
  const link = await connect('a', onConnect)
  link.connect(peripheral('a', 'Read', 'Notify', 'Write'))
  expect(onConnect).toHaveBeenCalledWith({
    deviceId: 'a',
    deviceName: 'BR-a',
    serviceId: 'weight',
    notifyCharacteristicId: 'notify',
    writeCharacteristicId: 'write',
  })

  const readings: unknown[] = []
  scale.notifyDevice((reading) => readings.push(reading))
  const [, onBytes] = vi.mocked(bluetooth.startNotification).mock.calls[0] ?? []
  onBytes?.(new TextEncoder().encode('Wn005000').buffer)
  expect(readings).toEqual([{ type: 'unstable', instructStr: 'Wn005000', weight: 0.5 }])

  await scale.sendTareCode()
  const address = { deviceId: 'a', serviceId: 'weight', characteristicId: 'write' }
  expect(bluetooth.write).toHaveBeenCalledWith(address, new TextEncoder().encode('BJ01').buffer)

  link.lose('out of reach')
  expect(onBreak).toHaveBeenCalledOnce()
  expect(scale.getDeviceConnect()).toEqual({ deviceId: '', deviceName: '' })
  await expect(scale.sendZeroCode()).rejects.toBeInstanceOf(Stopped)
  expect($qyToast.fail).toHaveBeenLastCalledWith('设置置零失败!')
})

it.each([['Write'], ['Notify']])(
  'lets go of a device that has only a characteristic to %s',
  async (property) => {
    const link = await connect('a')
    link.connect(peripheral('a', property))
    expect($qyToast.fail).toHaveBeenLastCalledWith('无法连接服务!')
    expect(bluetooth.disconnect).toHaveBeenCalledWith('a')
    expect(scale.getDeviceConnect().deviceId).toBe('')
    link.lose('disconnected')
    expect(onBreak).toHaveBeenCalledOnce()
  },
)

it('closes the first scale when a second one is chosen, and ignores the first from then on', async () => {
  const first = await connect('a')
  first.connect(peripheral('a', 'Notify', 'Write'))
  const second = await connect('b')
  expect(bluetooth.disconnect).toHaveBeenCalledWith('a')
  second.connect(peripheral('b', 'Notify', 'Write'))
  first.lose('disconnected')
  expect(scale.getDeviceConnect().deviceId).toBe('b')
  await scale.closeDevice()
  expect(scale.getDeviceConnect().deviceId).toBe('')
  expect(onBreak).not.toHaveBeenCalled()
})

it('disconnects a scale that answers after another was chosen', async () => {
  const first = await connect('a')
  const second = await connect('b')
  second.connect(peripheral('b', 'Notify', 'Write'))
  first.connect(peripheral('a', 'Notify', 'Write'))
  expect(bluetooth.disconnect).toHaveBeenCalledWith('a')
  expect(scale.getDeviceConnect().deviceId).toBe('b')
})

it('lists each scale once, the connected one first', async () => {
  const link = await connect('a')
  link.connect(peripheral('a', 'Notify', 'Write'))
  vi.useFakeTimers()
  bluetooth.startScan = async (_services, onDevice) =>
    [
      { id: 'x' },
      { id: 'y', name: 'br-1' },
      { id: 'b', name: 'BR-b' },
      { id: 'a', name: 'BR-a' },
      { id: 'b', name: 'BR-b' },
    ].forEach(onDevice)
  const list = scale.scanDevice()
  expect($qyLoading.isShown()).toBe(true)
  await vi.advanceTimersByTimeAsync(5000)
  expect((await list).map(({ id }) => id)).toEqual(['a', 'b'])
  expect($qyLoading.isShown()).toBe(false)
})

it('asks for Bluetooth again until it is on', async () => {
  bluetooth.isEnabled = vi.fn(() => Promise.reject('off'))
  await expect(scale.init()).rejects.toBeInstanceOf(Stopped)
  expect($qyToast.fail).toHaveBeenCalledWith('蓝牙未开启!')
  bluetooth.isEnabled = vi.fn(async () => {})
  await scale.init()
  await scale.init()
  expect(bluetooth.isEnabled).toHaveBeenCalledOnce()
})

import { $qyToast } from '@/ui/messages'
import { shell, type Bluetooth, type BluetoothDevice, type Peripheral } from '../shell'
import { attempt, inTime } from './attempt'
import { refuse, warnMissing } from './refusal'

/** Phones themselves try this long to reach a device. The user isn't blocked meanwhile. */
const CONNECT_TIME = 30_000

/** The time limit for ending a scan or a connection; the next step follows whether it worked or not. */
const END_TIME = 3000

const asText = (bytes: ArrayBuffer): string => String.fromCharCode(...new Uint8Array(bytes))

const radio = <Answer>(operation: (bluetooth: Bluetooth) => PromiseLike<Answer>): Promise<Answer> =>
  attempt(shell.bluetooth, operation)

/** Always resolves. */
const end = (operation: (bluetooth: Bluetooth) => PromiseLike<void>): Promise<void> =>
  inTime(radio(operation), END_TIME).catch(() => {})

export const ble = {
  async isEnabled(): Promise<void> {
    if (!shell.bluetooth) warnMissing('ble.isEnabled')
    await radio((bluetooth) => bluetooth.isEnabled()).catch(() => refuse('蓝牙未开启!'))
  },

  /** Resolves with the first device found within the given time; without one it never settles. */
  scan(services: string[] = [], seconds = 5): Promise<BluetoothDevice> {
    return new Promise((resolve) => {
      ble.startScan(services, resolve)
      setTimeout(() => end((bluetooth) => bluetooth.stopScan()), seconds * 1000)
    })
  },

  startScan(services: string[] = [], onDevice: (device: BluetoothDevice) => void): void {
    radio((bluetooth) => bluetooth.startScan(services, onDevice)).catch(() => $qyToast.fail('搜索失败!'))
  },

  async stopScan(): Promise<void> {
    await inTime(radio((bluetooth) => bluetooth.stopScan())).catch(() => {
      void $qyToast.fail('停止搜索失败!')
      throw '停止搜索失败!'
    })
  },

  /** `onLost` runs if the connection fails, and if it breaks later. */
  connect(
    deviceId: string,
    onConnect: (peripheral: Peripheral) => void,
    onLost: (reason: unknown) => void,
  ): void {
    const fail = (text: string, reason: unknown) => {
      void $qyToast.fail(text)
      onLost(reason)
    }
    if (!shell.bluetooth) return fail('连接失败!', '连接失败!')
    const lose = (reason: unknown) => fail('断开连接!', reason)
    const answered = radio(
      (bluetooth) =>
        new Promise<void>((resolve) => {
          bluetooth.connect(
            deviceId,
            (peripheral) => {
              resolve()
              onConnect(peripheral)
            },
            (reason) => {
              resolve()
              lose(reason)
            },
          )
        }),
    )
    inTime(answered, CONNECT_TIME).catch(lose)
  },

  disconnect: (deviceId: string): Promise<void> => end((bluetooth) => bluetooth.disconnect(deviceId)),

  /** Each notification arrives as text, one character per byte. */
  startNotification(
    deviceId: string,
    serviceId: string,
    characteristicId: string,
    onText: (text: string) => void,
  ): void {
    const address = { deviceId, serviceId, characteristicId }
    radio((bluetooth) => bluetooth.startNotification(address, (bytes) => onText(asText(bytes)))).catch(() =>
      $qyToast.fail('监听设备失败!'),
    )
  },

  stopNotification: (deviceId: string, serviceId: string, characteristicId: string): Promise<void> =>
    end((bluetooth) => bluetooth.stopNotification({ deviceId, serviceId, characteristicId })),

  write(
    deviceId: string,
    serviceId: string,
    characteristicId: string,
    bytes: ArrayBuffer,
    onDone: () => void,
    onFailure: (error: unknown) => void,
  ): void {
    if (!shell.bluetooth) return warnMissing('ble.write')
    const address = { deviceId, serviceId, characteristicId }
    inTime(radio((bluetooth) => bluetooth.write(address, bytes))).then(onDone, onFailure)
  },
}

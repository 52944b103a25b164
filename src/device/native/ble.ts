import { $qyToast } from '@/ui/messages'
import { shell, type BluetoothDevice, type Peripheral } from '../shell'
import { refuse, warnMissing } from './refusal'

const asText = (bytes: ArrayBuffer): string => String.fromCharCode(...new Uint8Array(bytes))

export const ble = {
  async isEnabled(): Promise<void> {
    if (!shell.bluetooth) warnMissing('ble.isEnabled')
    await (shell.bluetooth?.isEnabled() ?? Promise.reject()).catch(() => refuse('蓝牙未开启!'))
  },

  /** The first device found within the given time; without one the call ends without result. */
  scan(services: string[] = [], seconds = 5): Promise<BluetoothDevice> {
    return new Promise((resolve) => {
      ble.startScan(services, resolve)
      setTimeout(() => shell.bluetooth?.stopScan().catch(() => {}), seconds * 1000)
    })
  },

  startScan(services: string[] = [], onDevice: (device: BluetoothDevice) => void): void {
    const started = shell.bluetooth?.startScan(services, onDevice) ?? Promise.reject()
    started.catch(() => $qyToast.fail('搜索失败!'))
  },

  async stopScan(): Promise<void> {
    await (shell.bluetooth?.stopScan() ?? Promise.reject()).catch(() => {
      void $qyToast.fail('停止搜索失败!')
      throw '停止搜索失败!'
    })
  },

  /** `onLost` runs when the connection is refused, and when it breaks later. */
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
    shell.bluetooth.connect(deviceId, onConnect, (reason) => fail('断开连接!', reason))
  },

  /** Completes in any case. */
  async disconnect(deviceId: string): Promise<void> {
    await shell.bluetooth?.disconnect(deviceId).catch(() => {})
  },

  /** Each notification arrives as text, one character for each byte. */
  startNotification(
    deviceId: string,
    serviceId: string,
    characteristicId: string,
    onText: (text: string) => void,
  ): void {
    const address = { deviceId, serviceId, characteristicId }
    const started =
      shell.bluetooth?.startNotification(address, (bytes) => onText(asText(bytes))) ?? Promise.reject()
    started.catch(() => $qyToast.fail('监听设备失败!'))
  },

  /** Completes in any case. */
  async stopNotification(deviceId: string, serviceId: string, characteristicId: string): Promise<void> {
    await shell.bluetooth?.stopNotification({ deviceId, serviceId, characteristicId }).catch(() => {})
  },

  write(
    deviceId: string,
    serviceId: string,
    characteristicId: string,
    bytes: ArrayBuffer,
    onDone: () => void,
    onFailure: (error: unknown) => void,
  ): void {
    if (!shell.bluetooth) return warnMissing('ble.write')
    shell.bluetooth.write({ deviceId, serviceId, characteristicId }, bytes).then(onDone, onFailure)
  },
}

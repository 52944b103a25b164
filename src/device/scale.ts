import { shallowRef } from 'vue'
import {
  debug,
  tareBuffer,
  weightReg,
  weightTypeTools,
  zeroBuffer,
  type WeightInfo,
} from '@/core/pure/scaleProtocol'
import { $qyToast, Stopped } from '@/ui/messages'
import { $qyNative } from './bridge'
import { cover } from './native/cover'
import type { BluetoothDevice, Peripheral } from './shell'

const SCAN_TIME = 5000

export interface ScaleConnection {
  deviceId: string
  deviceName: string
  serviceId: string
  notifyCharacteristicId: string
  writeCharacteristicId: string
}

const notConnected = (): ScaleConnection => ({
  deviceId: '',
  deviceName: '',
  serviceId: '',
  notifyCharacteristicId: '',
  writeCharacteristicId: '',
})

/**
 * Finds the service with both characteristics: the scale sends readings on one and
 * takes commands on the other.
 */
function findService({ id, name = '', characteristics }: Peripheral): ScaleConnection | undefined {
  const notify = characteristics.find(({ properties }) => properties.includes('Notify'))
  const write = characteristics.find(
    ({ service, properties }) => service === notify?.service && properties.includes('Write'),
  )
  return (
    notify &&
    write && {
      deviceId: id,
      deviceName: name,
      serviceId: notify.service,
      notifyCharacteristicId: notify.characteristic,
      writeCharacteristicId: write.characteristic,
    }
  )
}

/** The Bluetooth scale. The connection stays open when the user changes screens. */
export class WeighingDevice {
  private ready = false
  private devicesList: BluetoothDevice[] = []
  /** Reactive, so that every screen shows at once whether a scale is connected. */
  private current = shallowRef(notConnected())
  /** Counts up when a connection begins or ends, so that late responses of an earlier one can be ignored. */
  private attempt = 0

  private get connection(): ScaleConnection {
    return this.current.value
  }

  /** Resolves when Bluetooth is on. */
  async init(): Promise<true> {
    debug('开启蓝牙模块')
    if (!this.ready) {
      await $qyNative.ble.isEnabled()
      debug('开启蓝牙模块-成功')
      this.ready = true
    }
    return true
  }

  matchingDevice(name = ''): boolean {
    return weightReg.test(name)
  }

  scanDevice(): Promise<BluetoothDevice[]> {
    return cover(this.search(), '搜索中...')
  }

  /** `onBreak` runs if no usable connection is made, and if the connection is lost later. */
  async connectionDevice(
    id: string,
    onConnect: (connection: ScaleConnection) => void,
    onBreak: () => void,
  ): Promise<void> {
    // Otherwise the scale in use would go on sending readings next to the new one.
    await this.closeDevice()
    const attempt = ++this.attempt

    const end = () => {
      if (attempt !== this.attempt) return
      this.attempt++
      this.current.value = notConnected()
      onBreak()
    }
    const take = (peripheral: Peripheral) => {
      if (attempt !== this.attempt) return void $qyNative.ble.disconnect(id)
      debug('连接成功')
      const connection = findService(peripheral)
      if (!connection) {
        void $qyToast.fail('无法连接服务!')
        void $qyNative.ble.disconnect(id)
        return end()
      }
      debug('已连接服务!')
      this.current.value = connection
      onConnect({ ...connection })
    }
    $qyNative.ble.connect(id, take, end)
  }

  /** Passes on readings until `stopNotifyDevice` is called or the connection ends. */
  notifyDevice(onReading: (reading: WeightInfo) => void): void {
    const { deviceId, serviceId, notifyCharacteristicId } = this.connection
    const { attempt } = this
    $qyNative.ble.startNotification(deviceId, serviceId, notifyCharacteristicId, (text) => {
      if (attempt !== this.attempt) return
      debug('接收蓝牙设备数据:', text)
      const reading = this.normalizationWeightInfo(text)
      if (reading) onReading(reading)
    })
  }

  stopNotifyDevice(): Promise<void> {
    const { deviceId, serviceId, notifyCharacteristicId } = this.connection
    return $qyNative.ble.stopNotification(deviceId, serviceId, notifyCharacteristicId)
  }

  /** Disconnects without running `onBreak`, since the caller knows. */
  async closeDevice(): Promise<void> {
    const { connection } = this
    if (!connection.deviceId) return
    this.attempt++
    await this.stopNotifyDevice()
    debug('停止监听蓝牙服务OK!')
    await $qyNative.ble.disconnect(connection.deviceId)
    if (this.connection === connection) this.current.value = notConnected()
  }

  normalizationWeightInfo(text: string): WeightInfo | undefined {
    const tool = Object.values(weightTypeTools).find(({ test }) => test(text))
    if (!tool) console.warn('接收到无法处理的数据', text)
    return tool?.read(text)
  }

  getDevicesList(): BluetoothDevice[] {
    return this.devicesList
  }

  getDeviceConnect(): Pick<ScaleConnection, 'deviceId' | 'deviceName'> {
    const { deviceId, deviceName } = this.connection
    return { deviceId, deviceName }
  }

  /** Resolves when the scale has received the command; the scale answers with a reading. */
  sendZeroCode(): Promise<void> {
    return this.send('置零', zeroBuffer)
  }

  sendTareCode(): Promise<void> {
    return this.send('去皮', tareBuffer)
  }

  private async search(): Promise<BluetoothDevice[]> {
    // A connected scale no longer advertises itself.
    const { deviceId, deviceName } = this.connection
    const found: BluetoothDevice[] = deviceId ? [{ id: deviceId, name: deviceName }] : []
    $qyNative.ble.startScan([], (device) => {
      if (this.matchingDevice(device.name) && !found.some(({ id }) => id === device.id)) found.push(device)
    })
    await new Promise((resolve) => setTimeout(resolve, SCAN_TIME))
    await $qyNative.ble.stopScan().catch(() => {
      throw new Stopped()
    })
    this.devicesList = found
    return found
  }

  private send(command: string, bytes: ArrayBuffer): Promise<void> {
    const { deviceId, serviceId, writeCharacteristicId } = this.connection
    debug(`设置${command}指令`)
    return new Promise((resolve, reject) => {
      const done = () => {
        debug(`发送${command}指令成功`)
        resolve()
      }
      const fail = (error?: unknown) => {
        debug(`设置${command}失败`, error)
        void $qyToast.fail(`设置${command}失败!`)
        reject(new Stopped())
      }
      if (!writeCharacteristicId) return fail()
      $qyNative.ble.write(deviceId, serviceId, writeCharacteristicId, bytes, done, fail)
    })
  }
}

export const $qyWeighingDevice = new WeighingDevice()

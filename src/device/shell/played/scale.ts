import type { Bluetooth, BluetoothDevice, Peripheral } from '../types'

const scale: Peripheral = {
  id: 'played-scale',
  name: 'BR-PLAYED',
  characteristics: [
    { service: 'battery', characteristic: 'level', properties: ['Read'] },
    { service: 'weight', characteristic: 'messages', properties: ['Notify'] },
    { service: 'weight', characteristic: 'commands', properties: ['Write'] },
  ],
}
const nearby: BluetoothDevice[] = [{ id: 'headset', name: 'Headset' }, scale]

const MESSAGE_INTERVAL = 100
/** The number of messages until a new load is stable. */
const SWINGS = 4

/** The weight in grams, digits in reverse. */
function digits(kilograms: number): string {
  const grams = Math.round(kilograms * 1000)
  const text = String(Math.abs(grams)).padStart(6, '0')
  return (grams < 0 ? '-' : '') + [...text].reverse().join('')
}

/** A simulated Bluetooth scale, which sends ten readings a second. */
export class PlayedScale {
  private load = 0
  private zero = 0
  private tare = 0
  private swings = 0
  private messages = 0
  private onLost?: (reason: unknown) => void
  private onBytes?: (bytes: ArrayBuffer) => void
  private timer?: ReturnType<typeof setInterval>

  /** Puts a load on the scale, in kilograms; 0 removes it. */
  put = (kilograms: number): void => {
    this.load = kilograms
    this.swings = SWINGS
  }

  /** Sends any message, between the regular readings. */
  send = (message: string): void => {
    this.onBytes?.(new TextEncoder().encode(message).buffer)
  }

  /** Breaks the connection, as if the scale were out of reach. */
  breakLink = (): void => {
    const { onLost } = this
    this.unlink()
    onLost?.('out of reach')
  }

  readonly bluetooth: Bluetooth = {
    isEnabled: async () => {},
    startScan: async (_services, onDevice) => nearby.forEach(onDevice),
    stopScan: async () => {},
    connect: (id, onConnect, onLost) => {
      if (id !== scale.id) return onLost('refused')
      this.onLost = onLost
      setTimeout(() => onConnect(scale), 300)
    },
    disconnect: async () => this.unlink(),
    startNotification: async (_address, onBytes) => {
      this.onBytes = onBytes
      this.timer = setInterval(() => this.send(this.nextMessage()), MESSAGE_INTERVAL)
    },
    stopNotification: async () => clearInterval(this.timer),
    write: async (_address, bytes) => this.obey(new TextDecoder().decode(bytes)),
  }

  private unlink(): void {
    clearInterval(this.timer)
    this.onBytes = undefined
    this.onLost = undefined
  }

  private stable(): string {
    const net = this.load - this.zero - this.tare
    return `Wa${digits(net)}B${net === 0 ? 'Z' : 'N'}B${this.tare ? 'T' : 'N'}`
  }

  private nextMessage(): string {
    if (this.messages++ % 10 === 0) return `P${digits(this.tare)}`
    if (this.swings === 0) return this.stable()
    const swing = 1 + (this.swings-- % 2 ? 0.1 : -0.1)
    return `Wn${digits(this.load * swing - this.zero - this.tare)}`
  }

  private obey(command: string): void {
    if (command === 'BJ01') {
      this.tare = this.load - this.zero
      this.send(`OKP${digits(this.tare)}`)
    } else if (command === 'BJ02') {
      this.zero = this.load
      this.tare = 0
      this.send(`OK${this.stable()}`)
    }
  }
}

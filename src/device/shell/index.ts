import { memoryStore } from './memoryStore'
import { playDevices } from './played'
import type { Shell } from './types'

export type * from './types'

declare global {
  interface Window {
    deviceShell: Shell
  }
}

/**
 * The device's facilities. In a packed app, the shell's script adds them to `window.deviceShell` before it
 * fires "deviceready", so look them up on each use. Browsers have none; for development and tests some
 * devices are simulated.
 */
export const shell: Shell = {
  secureStore: memoryStore(),
  ...((import.meta.env.MODE === 'development' || import.meta.env.MODE === 'e2e') && playDevices()),
}

window.deviceShell = shell

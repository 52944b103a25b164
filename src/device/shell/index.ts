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
 * What the device offers. A browser has none of its facilities; while the app is developed and tested
 * there, some devices play themselves. In a packed app the shell's own script puts the facilities into
 * `window.deviceShell` before it fires "deviceready", so they are looked up with each use.
 */
export const shell: Shell = {
  secureStore: memoryStore(),
  ...((import.meta.env.MODE === 'development' || import.meta.env.MODE === 'e2e') && playDevices()),
}

window.deviceShell = shell

import { memoryStore } from './memoryStore'
import { playDevices } from './played'
import type { Shell } from './types'

export type * from './types'

/**
 * The shell of the device that the app runs on. A browser has none of its facilities; while the app
 * is developed and tested there, some devices play themselves. Facilities are looked up with each
 * use, since a packed app gets them only shortly before "deviceready".
 */
export const shell: Shell = {
  secureStore: memoryStore(),
  ...((import.meta.env.MODE === 'development' || import.meta.env.MODE === 'e2e') && playDevices()),
}

import { memoryStore } from './memoryStore'
import type { Shell } from './types'

export type * from './types'

/**
 * The shell of the device that the app runs on. A browser has none of its facilities. They are looked
 * up with each use, since a packed app gets them only shortly before "deviceready".
 */
export const shell: Shell = { secureStore: memoryStore() }

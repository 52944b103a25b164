import type { SecureStore } from './types'

/** Browsers offer pages no safe place for a secret, so it is gone with the page. */
export function memoryStore(): SecureStore {
  const values = new Map<string, string>()
  return {
    read: async (key) => values.get(key) ?? '',
    write: async (key, value) => void values.set(key, value),
    remove: async (key) => void values.delete(key),
  }
}

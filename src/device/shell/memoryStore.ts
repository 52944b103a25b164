import type { SecureStore } from './types'

/** Browsers have no safe place for secrets, so the store lasts only as long as the page. */
export function memoryStore(): SecureStore {
  const values = new Map<string, string>()
  return {
    read: async (key) => values.get(key) ?? '',
    write: async (key, value) => void values.set(key, value),
    remove: async (key) => void values.delete(key),
  }
}

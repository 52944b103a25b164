import { toRaw } from 'vue'

/**
 * The web view's key-value storage; no other module accesses it. All values are text. If a write fails
 * (storage full), the app warns on the console and goes on with the values in memory.
 */
const DAY = 86_400_000

export function readText(key: string, fallback = ''): string {
  try {
    return localStorage.getItem(key) || fallback
  } catch {
    // Some browsers refuse all access.
    return fallback
  }
}

/** Returns the value of a timestamped entry that is younger than `days`, else the fallback. */
export function readTextWithin(key: string, days: number, fallback = ''): string {
  const [, value = '', time = ''] = /^qyVal=([^&]*)&qyTimeStamp=(.*)$/.exec(readText(key)) ?? []
  const age = time === '' ? NaN : (Date.now() - Number(time)) / DAY
  return (age < days && value) || fallback
}

/** Returns the number at the start of the stored text; 0 counts as missing. */
export function readNumberEntry(key: string, fallback = 0): number {
  return parseFloat(readText(key)) || fallback
}

export function readBoolean(key: string, fallback = false): boolean {
  const text = readText(key)
  return text ? text === 'true' : fallback
}

export function readJson<T extends object>(key: string, fallback: T): T {
  try {
    const value: unknown = JSON.parse(readText(key))
    return typeof value === 'object' && value !== null ? (value as T) : fallback
  } catch {
    return fallback
  }
}

export function write(key: string, value: unknown): void {
  try {
    localStorage.setItem(key, asText(value))
  } catch (error) {
    console.warn(`storage refused "${key}"`, error)
  }
}

export function writeTimestamped(key: string, value: unknown): void {
  write(key, `qyVal=${asText(value)}&qyTimeStamp=${Date.now()}`)
}

/** Stores missing fields as "", or they would read "undefined" after the next start. */
function asText(value: unknown): string {
  if (value == null) return ''
  // The plain record behind a store's proxy: writing the user's rights through proxies takes twenty times as long.
  return typeof value === 'object' ? JSON.stringify(toRaw(value)) : String(value)
}

import { isRecord } from './records'

export function arrDedup<T>(list: readonly T[] = []): T[] {
  return [...new Set(list)]
}

/** Maps a list and drops the undefined results; null results stay. */
export function appointedMap<T, R>(
  list: readonly T[] = [],
  fn: (item: T, index: number) => R | undefined,
): R[] {
  return list.map(fn).filter((result) => result !== undefined)
}

/** Like `String.split`, but an empty text gives an empty list. */
export function split(text: string | null | undefined, separator: string | RegExp, limit?: number): string[] {
  return text ? text.split(separator, limit) : []
}

export function strReverse(text: string): string {
  return [...text].reverse().join('')
}

export function isDef<T>(value: T): value is NonNullable<T> {
  return value != null
}

/** Whether the value equals the key as a number or as text. */
export function compareStrNum(value: unknown, key: unknown): boolean {
  if (typeof key !== 'string' && typeof key !== 'number') return false
  return value === Number(key) || value === String(key)
}

export function fuzzyQueryString(text: string, key: string): boolean {
  return text.toLowerCase().includes(key.toLowerCase())
}

/** Returns one line "key = value" per field. */
export function obj2str(record: object): string {
  return Object.entries(record)
    .map(([key, value]) => `${key} = ${value}\n`)
    .join('')
}

export function isEmptyObjZPX(record: unknown): boolean {
  if (!isRecord(record)) throw new Error('this is not object')
  return Object.keys(record).length === 0
}

/** With the kind "object", anything that is no record, list or null gives an empty record. */
export function JSONparse(text: string, kind?: 'object'): unknown {
  const asObject = kind === 'object'
  try {
    const value: unknown = JSON.parse(text)
    return asObject && typeof value !== 'object' ? {} : value
  } catch (error) {
    console.error(error)
    return asObject ? {} : undefined
  }
}

/** Warns developers on the console, with the name of the module. */
export const qyDebug = (tag: string) => (message: string) => console.warn(`QY-WARN-${tag}:${message}`)

export function JSONcopy<T>(value: T): T {
  qyDebug('qyUtils')('JSONcopy方法建议改为deepClone')
  return JSON.parse(JSON.stringify(value)) as T
}

const CHINESE_PUNCTUATION =
  '\u3002\uFF1F\uFF01\uFF0F\uFF0C\u3001\uFF1B\uFF1A\u201C\u201D\u2018\u2019\uFF08\uFF09\u300A\u300B\u3008\u3009' +
  '\u3010\u3011\u300E\u300F\u300C\u300D\uFE43\uFE44\u3014\u3015\u301C\u2026\u2014\uFF5E\uFE4F\uFFE5'

/**
 * Matches a character that text fields refuse. Without the "u" flag each half of a surrogate pair is tested
 * separately, which catches every emoji.
 */
export function emojiPattern(): RegExp {
  return new RegExp(`[^!-~\u00A5\u00B7\u4E00-\u9FA5${CHINESE_PUNCTUATION}\\s]`)
}

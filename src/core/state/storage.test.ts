import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { readBoolean, readJson, readNumberEntry, readTextWithin, write, writeTimestamped } from './storage'

beforeEach(() => localStorage.clear())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const readers = {
  number: () => readNumberEntry('key', 7),
  boolean: () => readBoolean('key'),
  json: () => readJson('key', ['fallback']),
}

it.each([
  ['number', '2.5kg', 2.5],
  ['number', '0', 7],
  ['number', 'abc', 7],
  ['boolean', 'true', true],
  ['boolean', 'yes', false],
  ['json', '{"a":[1]}', { a: [1] }],
  ['json', 'null', ['fallback']],
  ['json', '5', ['fallback']],
  ['json', '{', ['fallback']],
] as const)('reads as %s the text %s', (kind, text, value) => {
  localStorage.setItem('key', text)
  expect(readers[kind]()).toEqual(value)
})

it.each([
  [['a', 1], '["a",1]'],
  [false, 'false'],
  [undefined, ''],
  [null, ''],
])('writes %j as %j', (value, text) => {
  write('key', value)
  expect(localStorage.getItem('key')).toBe(text)
})

it('returns a timestamped value only within its limit of days', () => {
  vi.useFakeTimers({ now: 1_700_000_000_000 })
  writeTimestamped('token', 'T')
  expect(localStorage.getItem('token')).toBe('qyVal=T&qyTimeStamp=1700000000000')
  vi.setSystemTime(Date.now() + 30 * 86_400_000 - 1)
  expect(readTextWithin('token', 30)).toBe('T')
  vi.setSystemTime(Date.now() + 1)
  expect(readTextWithin('token', 30)).toBe('')

  for (const text of ['T', 'qyVal=T', 'qyVal=T&qyTimeStamp=', 'qyVal=T&qyTimeStamp=soon']) {
    write('token', text)
    expect(readTextWithin('token', 30)).toBe('')
  }
})

it('goes on without a storage', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const refuse = () => {
    throw new DOMException('refused', 'SecurityError')
  }
  vi.stubGlobal('localStorage', { getItem: refuse, setItem: refuse })
  write('key', 'value')
  expect(warn).toHaveBeenCalledOnce()
  expect(readNumberEntry('key', 7)).toBe(7)
})

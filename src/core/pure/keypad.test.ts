import { expect, test } from 'vitest'
import { pressKey, type KeypadKey, type KeypadLimits } from './keypad'

test.each<[string, KeypadKey[], string, KeypadLimits?]>([
  ['0', ['5', '2'], '52'],
  ['0', ['0', '.', '.', '5'], '0.5'],
  ['', ['5', '2'], '52'],
  // After a lone point only the delete key works.
  ['', ['.', '5', '.'], '.'],
  ['', ['.', '5', 'delete', '5'], '5'],
  ['1.234', ['5', '6'], '1.2345'],
  ['0.5', ['7', '1'], '0.57', { pointSize: '2' }],
  ['12', ['.', '3'], '12.', { pointSize: 0 }],
  ['123', ['4', '.', '4'], '123.4', { intLength: '3' }],
  ['0', ['.', '7'], '7', { integer: true }],
  ['-25', ['3'], '-253'],
  ['-2.5', ['.', '3'], '-2.5'],
  ['12.', ['delete'], '12'],
  ['7', ['delete', 'delete'], '0'],
  ['', ['delete'], ''],
  ['-25', ['delete', 'delete', '3'], '-3'],
])('%j, then %j gives %j %j', (text, keys, result, limits) => {
  expect(keys.reduce((typed, key) => pressKey(typed, key, limits), text)).toBe(result)
})

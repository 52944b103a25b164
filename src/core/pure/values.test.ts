import { expect, it, vi } from 'vitest'
import { compareStrNum, emojiPattern, JSONparse } from './values'

it('finds characters that text fields refuse', () => {
  expect(emojiPattern().test('番茄 Tomato 12.5，一级。（¥）“好”')).toBe(false)
  for (const refused of ['😀', '©', 'Ａ', '→']) expect(emojiPattern().test(`番茄${refused}`)).toBe(true)
})

it('reads broken JSON as undefined, or as an empty record', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  expect(JSONparse('{')).toBeUndefined()
  expect(JSONparse('{', 'object')).toEqual({})
  expect(JSONparse('5', 'object')).toEqual({})
  expect(JSONparse('[5]', 'object')).toEqual([5])
})

it('matches a key as number or text', () => {
  expect([5, '5', '05'].map((value) => compareStrNum(value, '5'))).toEqual([true, true, false])
})

import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import ProField from './ProField.vue'
import ProSearch from './ProSearch.vue'

test('a text field refuses a text with a character that cannot be stored, and keeps the old one', async () => {
  const field = mount(ProField, { props: { value: '番茄', label: '品项' } })
  const input = field.get('input')
  for (const refused of ['番茄😀', 'café']) {
    await input.setValue(refused)
    expect(input.element.value).toBe('番茄')
  }
  expect(field.emitted('change')).toBeUndefined()

  // The screen doesn't accept the text, so the field reports it again when the user leaves it.
  await input.setValue('番茄，一级')
  await input.trigger('blur')
  expect(field.emitted('change')).toEqual([['番茄，一级'], ['番茄，一级']])
  await field.setProps({ value: '土豆' })
  expect(input.element.value).toBe('土豆')
})

test('a composed text survives a web view that ends the composition only after the field is left', async () => {
  const field = mount(ProField, { props: { value: '' } })
  const input = field.get('input')
  await input.trigger('compositionstart')
  input.element.value = '急件'
  await input.trigger('input', { isComposing: true })
  await input.trigger('blur')
  await input.trigger('compositionend')
  expect(field.emitted('change')?.at(-1)).toEqual(['急件'])
  expect(input.element.value).toBe('急件')
})

test('a search box reports a burst of typing once, and at once on the search key', async () => {
  vi.useFakeTimers()
  const search = mount(ProSearch, { props: { value: '' } })
  const input = search.get('input')
  for (const text of ['番', '番茄']) {
    await input.setValue(text)
    await vi.advanceTimersByTimeAsync(400)
  }
  expect(search.emitted('search')).toBeUndefined()
  await vi.advanceTimersByTimeAsync(100)
  expect(search.emitted('search')).toEqual([['番茄']])
  await input.trigger('keypress', { keyCode: 13 })
  expect(search.emitted('search')).toHaveLength(2)

  const immediate = mount(ProSearch, { props: { duration: 100, searchImmediate: true } })
  for (const text of ['a', 'ab']) await immediate.get('input').setValue(text)
  await vi.advanceTimersByTimeAsync(100)
  await immediate.get('input').setValue('abc')
  expect(immediate.emitted('search')).toEqual([['a'], ['abc']])
  vi.useRealTimers()
})

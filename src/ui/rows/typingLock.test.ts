import { mount } from '@vue/test-utils'
import { defineComponent, h, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { returnFocus, useTypingFields, useTypingLock, type TypingLock } from './typingLock'

const shown = ref(true)
let lock: TypingLock
let field: ReturnType<typeof useTypingFields>

const Cell = defineComponent(() => {
  field = useTypingFields()
  return () => null
})
const Page = defineComponent(() => {
  lock = useTypingLock()
  return () => (shown.value ? h(Cell) : null)
})

it('ignores the tap that ends the typing, but not the next one', () => {
  vi.useFakeTimers()
  mount(Page)
  const tap = () => {
    document.dispatchEvent(new Event('pointerdown'))
    field.leave('amount')
    document.dispatchEvent(new Event('pointerup'))
    return lock.refusesTap()
  }
  field.enter('amount')
  expect(tap()).toBe(true)
  vi.runAllTimers()
  expect([lock.refusesTap(), tap()]).toEqual([false, false])
  vi.useRealTimers()
})

it('unlocks when the field disappears during typing', async () => {
  const page = mount(Page)
  field.enter('amount')
  expect(lock.isTyping.value).toBe(true)
  shown.value = false
  await page.vm.$nextTick()
  expect([lock.isTyping.value, lock.refusesTap()]).toEqual([false, false])
})

it('marks a field while it shows the number that was refused', () => {
  const input = document.body.appendChild(document.createElement('input'))
  input.value = '0'
  returnFocus({ setFocus: () => input.focus() })
  const marks = ['0', '', '0.', '0.5', '0'].map((typed) => {
    input.value = typed
    input.dispatchEvent(new Event('input'))
    return input.getAttribute('aria-invalid')
  })
  expect(marks).toEqual(['true', 'true', 'true', 'false', 'true'])
  input.blur()
  expect(input.hasAttribute('aria-invalid')).toBe(false)
})

it('keeps the mark when the number is refused again', () => {
  const input = document.body.appendChild(document.createElement('input'))
  const refuse = () => returnFocus({ setFocus: () => input.focus() })
  input.addEventListener('blur', refuse)
  input.focus()
  for (const _tap of [1, 2]) input.blur()
  expect(input.getAttribute('aria-invalid')).toBe('true')
  input.removeEventListener('blur', refuse)
  input.blur()
  expect(input.hasAttribute('aria-invalid')).toBe(false)
})

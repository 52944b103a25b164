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

it('marks a field whose number was refused, until the user types', () => {
  const input = document.body.appendChild(document.createElement('input'))
  returnFocus({ setFocus: () => input.focus() })
  expect(input.getAttribute('aria-invalid')).toBe('true')
  input.dispatchEvent(new Event('input'))
  expect(input.hasAttribute('aria-invalid')).toBe(false)
})

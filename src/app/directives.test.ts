import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { qyClear, qyFastClick } from './directives'

it('empties an element while the value is true, and runs a handler on touchend', async () => {
  const lift = vi.fn()
  const wrapper = mount(
    {
      props: { empty: Boolean },
      setup: () => ({ lift }),
      template: '<p v-qyClear="empty" v-qyFastClick="() => lift()">文字</p>',
    },
    { global: { directives: { qyClear, qyFastClick } } },
  )
  const element = wrapper.element
  expect(wrapper.text()).toBe('文字')
  await wrapper.setProps({ empty: true })
  expect(wrapper.text()).toBe('')

  element.dispatchEvent(new Event('touchend'))
  wrapper.unmount()
  element.dispatchEvent(new Event('touchend'))
  expect(lift).toHaveBeenCalledOnce()
})

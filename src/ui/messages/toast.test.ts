import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { $qyToast, coverScreen } from './toast'

test('only a toast that asks for a mask darkens the page', async () => {
  const mask = () => document.querySelector<HTMLElement>('.van-overlay')
  void $qyToast('已保存')
  await nextTick()
  expect(document.body.textContent).toContain('已保存')
  expect(mask()).toBeNull()

  void $qyToast.fail('请输入数量')
  await nextTick()
  expect(mask()).not.toBeNull()
})

test('a toast on a covered screen blocks taps, and the loading indicator returns after it', async () => {
  vi.useFakeTimers()
  const takesTaps = () => !document.body.classList.contains('van-toast--unclickable')
  const uncover = coverScreen('正在保存')
  void $qyToast.top('电子秤已断开')
  await nextTick()
  expect(takesTaps()).toBe(false)
  await vi.advanceTimersByTimeAsync(1500)
  expect(document.body.textContent).toContain('正在保存')
  expect(takesTaps()).toBe(false)
  uncover()
  await nextTick()
  expect(takesTaps()).toBe(true)
  vi.useRealTimers()
})

import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { $qyToast } from './toast'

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

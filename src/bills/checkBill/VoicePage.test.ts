import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { $qyNative } from '@/device/bridge'
import { screenTags } from '@/ui/kit/screenTags'
import { startTags } from '@/ui/kit/startTags'
import type { Line } from './record'
import VoicePage from './VoicePage.vue'

it('tells that goods were not counted, although the user speaks on', async () => {
  vi.spyOn($qyNative.media, 'startRecord').mockReturnValue()
  vi.spyOn($qyNative.media, 'stopRecord').mockResolvedValue('file')
  const answers: ((lines: Line[]) => void)[] = []
  const page = mount(VoicePage, {
    props: { recognise: () => new Promise((resolve) => answers.push(resolve)), take: () => {} },
    global: { components: { ...startTags, ...screenTags } },
  })
  for (const event of ['touchstart', 'touchend', 'touchstart', 'touchend']) {
    await page.get('.hold').trigger(event)
    await flushPromises()
  }
  answers[0]?.([])
  await flushPromises()
  expect(document.body.textContent).toContain('当前仓库无此品项!')
})

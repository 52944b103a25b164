import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { router } from '@/core/router'
import { beginSending } from '@/core/state/sending'
import { $qyToast } from '@/ui/messages'
import { screenTags } from '@/ui/kit/screenTags'
import { startTags } from '@/ui/kit/startTags'
import { popupKey } from '@/ui/popups/useWork'
import PhotoStrip from './PhotoStrip.vue'

const camera = vi.hoisted(() => ({ deliver: (_photo: object) => {} }))
vi.mock('./takePhoto', () => ({
  takePhoto: () => new Promise((resolve) => (camera.deliver = resolve)),
}))

it.each<[string, told: number, (editor: { shown: boolean }) => unknown]>([
  ['its line was saved', 1, (editor) => (editor.shown = false)],
  ['its screen was left', 1, () => router.push('/left')],
  ['a save was refused meanwhile, so that its line is still open', 0, () => {}],
])('tells only of a photo that came too late: %s', async (_case, count, goOn) => {
  const told = vi.spyOn($qyToast, 'fail').mockResolvedValue()
  const editor = { shown: true }
  const strip = mount(PhotoStrip, {
    props: { photos: [] },
    global: { components: { ...startTags, ...screenTags }, provide: { [popupKey as symbol]: editor } },
  })
  await strip.get('.add').trigger('click')
  const endSending = beginSending()
  camera.deliver({ imagUrl: 'a' })
  await flushPromises()
  await goOn(editor)
  endSending()
  await vi.waitFor(() =>
    expect(told.mock.calls.length + (strip.emitted('update:photos') ?? []).length).toBe(1),
  )
  expect(told).toHaveBeenCalledTimes(count)
})

import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { screenTags } from '@/ui/kit/screenTags'
import { startTags } from '@/ui/kit/startTags'
import PhotoTiles from './PhotoTiles.vue'

it('gives the next picture a new button after a removal, so that a second tap has no effect', async () => {
  const photos = () => ['a', 'b'].map((imagUrl) => ({ imagUrl }))
  const drawn = mount(PhotoTiles, {
    props: { photos: photos(), canRemove: true },
    global: { components: { ...startTags, ...screenTags } },
  })
  const button = () => drawn.get('.remove').element
  const first = button()
  // Typing in a field may pass in copies of the same pictures. A tap that has begun must still count.
  await drawn.setProps({ photos: photos() })
  expect(button()).toBe(first)
  await drawn.setProps({ photos: photos().slice(1) })
  expect(button()).not.toBe(first)
})

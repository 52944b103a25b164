import { expect, it, vi } from 'vitest'
import { scrollTopW } from './scrolling'

it.each([
  [0, 250, [100, 200, 300, 250]],
  [500, 250, [400, 300, 250]],
  [250, 250, [250]],
])('scrolls from %i to %i frame by frame', (from, offsetTop, positions) => {
  const frames: FrameRequestCallback[] = []
  vi.spyOn(window, 'requestAnimationFrame').mockImplementation((step) => frames.push(step))
  const seen: number[] = []
  // Always reports the same position, like an element that is too short to scroll.
  const $el = {
    get scrollTop() {
      return from
    },
    set scrollTop(top) {
      seen.push(top)
    },
  } as Element
  scrollTopW({ $el, offsetTop })
  for (const step of frames) step(0)
  expect(seen).toEqual(positions)
})
